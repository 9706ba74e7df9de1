/*
 * Connects the sample dApp's page to a `TipJar`, next to the relay and bridge sockets. Buttons
 * post an action, and the page's script learns of the outcome separately: it requests the status
 * after the version it shows, then fetches the page again and replaces its body.
 */
import type { Routes } from '../http/routes.ts';
import { bridge } from '../walletconnect/bridge.ts';
import { relay } from '../walletconnect/relay.ts';
import { TipJar } from '../walletconnect/TipJar.ts';
import type { World } from '../world.ts';
import { page, walletLink } from './pages.ts';

/** The relay (version 2) and the bridge (version 1) between wallet and dApp, and a sample dApp. */
export function walletConnectRoutes({ chains }: World): Routes {
  // All requests share this one jar, so every open page shows the same connection.
  const jar = new TipJar();
  return {
    'WS /wc/relay': relay(),
    'WS /wc/bridge': bridge(),
    'GET /wc/dapp': () => page('Tip Jar', jar.status, controlsOf(jar)),
    'GET /wc/dapp/status/:version': ({ params }) => jar.waitForStatusAfter(Number(params.version)),
    // Any version other than "1" connects with version 2. The jar gets the address by which the
    // browser reached this server.
    async 'POST /wc/dapp/connect/:version'({ params, headers }) {
      await jar.connect(params.version === '1' ? 1 : 2, `http://${headers.host}`);
      return {};
    },
    'POST /wc/dapp/tip/:network'({ params }) {
      // Not awaited, so the response doesn't wait for the user's answer in the wallet. Networks
      // other than "algorand" mean Zun.
      void jar.askForTip(params.network === 'algorand' ? chains.algorand : chains.zun);
      return {};
    },
    'POST /wc/dapp/disconnect': () => jar.disconnect().then(() => ({})),
  };
}

/**
 * The action and label go into the markup unescaped, so pass only fixed text.
 */
const button = (action: string, label: string) =>
  `<form method="post" action="/wc/dapp/${action}"><p><button style="font: inherit; padding: 0.5em 1em">${label}</button></p></form>`;

/** Updates the page without a reload: in Chromium a frame that reloads while it is covered can stay blank. */
const statusScript = `
  addEventListener('submit', (event) => {
    event.preventDefault();
    fetch(event.target.action, { method: 'POST' });
    // On Android, common libraries open this link with each request, only to bring the wallet up
    if (event.target.action.includes('/tip/'))
      parent.postMessage({ openLink: 'algorand://?browser=Samsung%20Internet' }, '*');
  });
  (async () => {
    for (;;) {
      try {
        await fetch('/wc/dapp/status/' + document.getElementById('version').value);
        const html = await (await fetch('/wc/dapp')).text();
        document.body.innerHTML = new DOMParser().parseFromString(html, 'text/html').body.innerHTML;
      } catch {
        await new Promise((resolve) => setTimeout(resolve, 1000)); // the network was down
      }
    }
  })();`;

/**
 * A link takes precedence over an account, and with neither the page offers to connect. The hidden
 * version tells the script which status it has seen, so it must be part of the body that gets
 * replaced. Scripts inserted through `innerHTML` don't run, so replacing the body doesn't start a
 * second loop.
 */
function controlsOf({ link, account, statusVersion }: TipJar): string {
  const controls = link
    ? [`<p>${walletLink(link, 'Open in the wallet')}</p>`, button('disconnect', 'Cancel')]
    : account
      ? [
          button('tip/zun', 'Tip 0.1 ZUN'),
          button('tip/algorand', 'Tip 0.1 ALGO'),
          button('disconnect', 'Disconnect'),
        ]
      : [button('connect/2', 'Use WalletConnect 2'), button('connect/1', 'Use WalletConnect 1')];
  return `${controls.join('\n')}
<p><a href="/discover">Back to Discover</a></p>
<input type="hidden" id="version" value="${statusVersion}">
<script>${statusScript}</script>`;
}
