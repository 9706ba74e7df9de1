/*
 * Builds the page that devnet.ts sends to clients whose Accept header contains text/html. The
 * string is put together once, when the module loads, so a reset of the world does not change it.
 * People and pages both become list items through the same helper, and a single click listener on
 * the document serves all copy buttons by reading their data-copy attribute.
 */
import { people } from './seed/inhabitants.ts';

/**
 * The type demands a text for each key of people, so a new inhabitant without one fails type
 * checking. The page looks the text up by the person's name rather than by the key, so the two
 * must be equal.
 */
const descriptions: Record<keyof typeof people, string> = {
  alice: 'has some of everything, and a history of three months',
  bob: 'sends Alice tokens, and lets her claim some more',
  carol: 'created most of the NFTs',
  dave: 'has only coins, and no name',
  savings: 'is rekeyed to Alice on both networks',
};

/**
 * The paths have no host, so the links work on whatever port the server got.
 */
const pages: [path: string, name: string, text: string][] = [
  ['/wc/dapp', 'A dApp', 'connects to the wallet and has it sign'],
  ['/ledger', 'The Ledger', 'a hardware wallet with a display and two buttons'],
  ['/discover', 'Links', 'payments and other requests to try'],
  ['/push', 'Notifications', 'a click opens the app as a tap on a phone does'],
  ['/updates', 'Updates', 'publishes and revokes updates of the app'],
  ['/explorer', 'Explorer of Zun', 'the page that the wallet links to'],
  ['/control/faults', 'Faults', 'the injected faults; devnet/control.ts says how to add some'],
];

/**
 * Inserts its arguments as markup, which lets the list of pages pass a whole link as the name.
 */
const row = ([name, text]: [string, string], rest = '') => `<li><b>${name}</b> ${text}${rest}</li>`;

/** Shown to browsers at the devnet's address. Programs get JSON. */
export const directoryPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Devnet</title>
<style>
  :root { color-scheme: light dark; font: 16px/1.5 system-ui, sans-serif }
  body { margin: 0 auto; padding: 24px 16px; max-width: 640px }
  ul { padding: 0; list-style: none }
  li { margin-bottom: 16px }
  code { display: block; margin: 6px 0; padding: 10px; border-radius: 8px; background: color-mix(in srgb, CanvasText 8%, Canvas); font-size: 13px }
  button { padding: 6px 12px; cursor: pointer }
</style>
<h1>The devnet</h1>
<p>Two blockchains and the wallet’s other services, on this computer only.</p>
<h2>People</h2>
<p>Import a recovery phrase to be one of them.</p>
<ul>${Object.values(people)
  .map(({ name, mnemonic }) =>
    row(
      [name[0]!.toUpperCase() + name.slice(1), descriptions[name as keyof typeof people]],
      `<code>${mnemonic}</code><button data-copy="${mnemonic}">Copy phrase</button>`,
    ),
  )
  .join('')}</ul>
<h2>Things to try</h2>
<ul>${pages.map(([path, name, text]) => row([`<a href="${path}">${name}</a>`, text])).join('')}</ul>
<p>Programs get all addresses as JSON from this one.</p>
<script>
  document.addEventListener('click', async ({ target }) => {
    if (!target.dataset.copy) return;
    await navigator.clipboard.writeText(target.dataset.copy);
    target.textContent = 'Copied';
  });
</script>
</html>
`;
