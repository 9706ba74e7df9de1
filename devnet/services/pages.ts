import { Reply } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';

/** Placeholders for the web pages that the wallet opens. */
export const pageRoutes = (): Routes => ({
  'GET /bridge': () => page('Bridge', 'Tokens would move from one network to the other here.'),
  'GET /site': () => page('Zun Wallet', 'The website of the wallet would be here.'),
  'GET /site/:name': ({ params }) =>
    page(titleOf(params.name!), 'The text would be here on the real website.'),
  'GET /explorer/transaction/:id': ({ params }) => page('Transaction', params.id!),
  'GET /explorer/account/:id': ({ params }) => page('Account', params.id!),
  'GET /allo/account/:id': ({ params }) => page('Account', params.id!),
  'GET /allo/tx/:id': ({ params }) => page('Transaction', params.id!),
});

/** "terms-of-service" becomes "Terms Of Service". */
const titleOf = (name: string): string =>
  name.replace(/-/g, ' ').replace(/\b\w/g, (letter) => letter.toUpperCase());

/** Phones open such a link in the wallet. In a browser the page in the frame sends it to the wallet as a message. */
export const walletLink = (link: string, label: string): string =>
  `<a href="${escape(link)}" onclick="if (parent === window) return; parent.postMessage({ openLink: this.getAttribute('href') }, '*'); return false">${escape(label)}</a>`;

/** `markup` is not escaped. */
export function page(title: string, text: string, markup = ''): Reply {
  const html = `<!doctype html>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta name="color-scheme" content="light dark">
<title>${escape(title)}</title>
<body style="font: 16px/1.5 system-ui; max-width: 40em; margin: 2em auto; padding: 0 1em; overflow-wrap: anywhere">
<h1>${escape(title)}</h1>
<p>${escape(text)}</p>
${markup}`;
  return new Reply(200, html, { 'Content-Type': 'text/html; charset=utf-8' });
}

const escape = (text: string): string =>
  text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
