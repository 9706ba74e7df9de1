import type { Routes } from '../http/routes.ts';
import { alice, bob } from './inhabitants.ts';
import { GUESTBOOK } from './seed.ts';
import { page, walletLink } from '../services/pages.ts';

const key = (length: number, byte: number) => Buffer.alloc(length, byte).toString('base64url');
const keys = `votekey=${key(32, 1)}&selkey=${key(32, 2)}&sprfkey=${key(64, 3)}`;

const samples = {
  'Pay Bob 2.5 ZUN': `zun://${bob}?amount=2500000&label=Bob&note=Coffee`,
  'Pay Bob 5 USDC on Algorand': `algorand://${bob}?asset=31566704&amount=5000000&xnote=Invoice%2042`,
  'Bring Alice online': `zun://${alice}?type=keyreg&${keys}&votefst=1000&votelst=3001000&votekd=1733`,
  'Take Alice offline': `zun://${alice}?type=keyreg`,
  'Visit the guestbook': `zun://?type=appl&app=${GUESTBOOK}&method=visit()uint64`,
  "Count the guestbook's visits": `zun://app/${GUESTBOOK}?global=dmlzaXRz`,
  'Look at an asset': 'zun://asset/302190',
  'Pay on a network that the wallet does not have': `algorand://net:testnet/${bob}?amount=1000000`,
};

/** The page of the wallet's Discover tab, with a dApp and sample links. */
export const discoverRoutes = (): Routes => ({
  'GET /discover': () => {
    const links = Object.entries(samples).map(([label, link]) => walletLink(link, label));
    const items = ['<a href="/wc/dapp">Connect an application</a>', ...links];
    const list = items.map((item) => `<li style="margin-bottom: 0.75em">${item}</li>`).join('\n');
    return page('Discover Zun', 'Things to try with the wallet.', `<ul>${list}</ul>`);
  },
});
