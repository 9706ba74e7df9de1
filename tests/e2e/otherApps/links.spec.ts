import type { Page } from '@playwright/test';
import { decodeAddress } from 'algosdk';
import { guestBox } from '../../../devnet/chain/contracts/guestbook.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { GUESTBOOK } from '../../../devnet/seed/seed.ts';
import { test } from '../support/phones.ts';
import { expect, importWallet, typePin } from '../support/wallet.ts';

const { alice, bob, carol, dave } = people;
const USDC = 31566704;

const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last().click();
const sees = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();
const field = (page: Page, label: string | RegExp) =>
  page.getByLabel(label).filter({ visible: true });
const recipient = (page: Page) => field(page, 'Recipient Address or Name');
const amount = (page: Page) => field(page, /^Amount/);

const hashOf = (link: string) => `#link=${encodeURIComponent(link)}`;
const open = (page: Page, link: string) =>
  page.evaluate((hash) => void (location.hash = hash), hashOf(link));
const base64Url = (bytes: Buffer) => bytes.toString('base64url');

test('a payment link opens the locked app, switches the network and is paid', async ({
  page,
  devnet,
}) => {
  const bobs = () => devnet.world.chains.algorand.ledger.holdings.of(bob.address).get(USDC)!.amount;
  const before = bobs();
  await importWallet(page, alice.mnemonic);
  await page.goto('about:blank');
  await page.goto(
    `/${hashOf(`algorand://${bob.address}?asset=${USDC}&amount=5000000&xnote=100%25`)}`,
  );

  await sees(page, 'Enter your PIN to unlock');
  await expect(page).toHaveURL(/\/$/);
  await open(page, 'algorand://?browser=Chrome'); // only opens the wallet: the payment goes on waiting
  await expect(page).toHaveURL(/\/$/);
  await expect(page.getByText('Switch Network?')).toHaveCount(0);
  await typePin(page);
  await sees(page, "This request is for Algorand, but you're currently on Zun Network.");
  await press(page, 'Switch');
  await expect(amount(page)).toHaveValue('5');
  await expect(field(page, /^Note/)).toHaveValue('100%');
  await press(page, 'Send Transaction');
  await press(page, 'Confirm & Send');

  // Another link waits until the user has seen the result of this payment
  await sees(page, 'Authenticate to send 5 USDC');
  await open(page, `algorand://${dave.address}?amount=9000000&xnote=Rent`);
  await typePin(page);
  await sees(page, 'Transaction Sent!');
  expect(bobs() - before).toBe(5_000_000n);
  await press(page, 'Back to Home');
  await expect(recipient(page)).toHaveValue(dave.address);
  await expect(amount(page)).toHaveValue('9');
  await amount(page).fill('8');
  await press(page, 'Send Transaction');
  await press(page, 'Confirm & Send');
  await typePin(page);
  await sees(page, 'Transaction Sent!');

  // The form below the result still contains the last payment, which must not be mixed with a new one
  await open(page, `algorand://${carol.address}`);
  await expect(recipient(page)).toHaveValue(carol.address);
  await expect(amount(page)).toHaveValue('');
  await expect(field(page, /^Note/)).toHaveValue('');
  await press(page, 'Go back');
  await expect(recipient(page)).toHaveValue(dave.address);
  await expect(page.getByText('Transaction Sent!')).toHaveCount(0); // it could be taken for that of the new one
});

test('an account goes online and offline', async ({ page, devnet }) => {
  const { ledger } = devnet.world.chains.zun;
  const participation = () => ledger.accounts.get(alice.address)!.participation;
  const [vote, selection, proof] = [32, 32, 64].map((n, at) => Buffer.alloc(n, 0xfb + at));
  const keys = `votekey=${base64Url(vote!)}&selkey=${base64Url(selection!)}&sprfkey=${base64Url(proof!)}`;
  await importWallet(page, alice.mnemonic);

  await open(page, `zun://${bob.address}?type=keyreg`);
  await sees(page, 'This address is not in your wallet');
  await expect(page.getByRole('button', { name: 'Go Offline' })).toBeDisabled();

  const before = ledger.balance(alice.address);
  const rounds = 'votefst=1000&votelst=3001000&votekd=1733';
  await open(page, `zun://${alice.address}?type=keyreg&${keys}&${rounds}&fee=2000000`);
  await sees(page, 'Key registration (online)');
  await expect(page.getByText('Unusually high fee')).toHaveCount(0);
  await press(page, 'Go Online');
  await typePin(page);
  await sees(page, 'Your account is now registered for consensus participation.');
  expect(participation()).toEqual({
    voteKey: new Uint8Array(vote!),
    selectionKey: new Uint8Array(selection!),
    stateProofKey: new Uint8Array(proof!),
    voteFirst: 1000n,
    voteLast: 3_001_000n,
    voteKeyDilution: 1733n,
  });
  expect(before - ledger.balance(alice.address)).toBe(2_000_000n);
  await press(page, 'OK');
  await sees(page, 'Account Value');

  const online = ledger.balance(alice.address);
  devnet.world.chains.zun.feePerByte = 10n;
  await open(page, `zun://${alice.address}?type=keyreg`);
  const fee = page.getByText(/^[\d.]+ ZUN \(busy network\)$/);
  const shown = Number.parseFloat(await fee.innerText());
  await press(page, 'Go Offline');
  await typePin(page);
  await sees(page, 'Your account has been taken offline from consensus participation.');
  expect(participation()).toBeUndefined();
  expect(online - ledger.balance(alice.address)).toBe(BigInt(Math.round(shown * 1e6)));
});

test('a link calls a method of an application, and another one shows the application’s state', async ({
  page,
}) => {
  const box = base64Url(Buffer.from(guestBox(alice.address), 'latin1'));
  const sign = `zun://?type=appl&app=${GUESTBOOK}&method=sign(string)uint64&arg=${base64Url(Buffer.from('\0\x05Hello'))}`;
  await importWallet(page, alice.mnemonic);

  await open(page, sign);
  await press(page, 'Execute');
  await typePin(page);
  await sees(page, 'Application Call Failed'); // the link has no box reference
  await press(page, 'OK');

  await open(page, `${sign}&box=${box}`);
  await sees(page, '1 box reference(s)');
  await sees(page, '(string) → uint64');
  await sees(page, 'Using your active account as sender');
  await press(page, 'Execute');
  await typePin(page);
  await sees(page, 'Application call completed successfully.');
  await press(page, 'OK');

  const [thief, all] = [decodeAddress(dave.address).publicKey, new Uint8Array(32).fill(255)];
  const args = [thief, all].map((bytes) => `arg=${base64Url(Buffer.from(bytes))}`).join('&');
  await open(
    page,
    `zun://?type=appl&app=420069&method=arc200_approve(address,uint256)bool&${args}`,
  );
  await sees(page, 'Lets somebody take your tokens');
  await sees(page, 'Any amount of UNIT');
  await sees(page, dave.address);
  await press(page, 'Cancel');

  const local = `local=dmlzaXRz&algorandaddress=${alice.address}`;
  await open(page, `zun://app/${GUESTBOOK}?box=${box}&global=bGFzdA&${local}`);
  await sees(page, '“Hello”');
  await sees(page, `"${alice.address.slice(0, 6)}"`);
  await sees(page, /^Account has not opted into this app/);

  await open(page, `zun://app/${GUESTBOOK}?box=hello&global=bm8`);
  await sees(page, /^Error: Invalid base64url text/);
  await sees(page, /^Not found/);
  await open(page, 'zun://app/7');
  await sees(page, 'Application 7 not found');
  await press(page, 'Go back');
  await sees(page, 'Account Value');
});

test('invalid links show an error, and those of the Discover page work', async ({ page }) => {
  await page.goto(`/${hashOf(`zun://${bob.address}`)}`);
  await sees(page, 'Wallet Not Set Up');
  await press(page, 'OK');
  await importWallet(page, alice.mnemonic);

  for (const hash of ['#link=%E0%A4%A', hashOf(`zun://${'\0é'.repeat(100_000)}`)]) {
    await page.evaluate((next) => void (location.hash = next), hash);
    await sees(page, 'Invalid Deep Link');
    await press(page, 'OK');
  }
  await open(page, 'wc:topic@9');
  await sees(page, 'Unable to detect WalletConnect version from URI');

  await open(page, 'zun://asset/302190');
  await sees(page, /aUSDC/);
  await press(page, 'Go back');
  await press(page, 'Open menu');
  await page.getByLabel('Discover Zun').click();
  const discover = page.frameLocator('iframe');
  await discover.getByText('Pay on a network that the wallet does not have').click();
  await sees(page, 'Unknown Network');
  await press(page, 'OK');
  await discover.getByText('Pay Bob 2.5 ZUN').click();
  await expect(amount(page)).toHaveValue('2.5');
});

test('the scanner opens a payment request, and passes an address to the form that opened it', async ({
  openPhone,
}) => {
  const { page, showToCamera } = await openPhone();
  await importWallet(page, alice.mnemonic);

  await showToCamera([`zun://${dave.address}?amount=1500000`]);
  await press(page, 'Scan QR code');
  await expect(amount(page)).toHaveValue('1.5');
  await expect(recipient(page)).toHaveValue(dave.address);

  await showToCamera([carol.address.toLowerCase()]);
  await press(page, "Scan the recipient's QR code");
  await expect(recipient(page)).toHaveValue(carol.address);
  await expect(amount(page)).toHaveValue(''); // it was asked for by somebody else

  await showToCamera([`algorand://${bob.address}`]);
  await press(page, "Scan the recipient's QR code");
  await press(page, 'Switch');
  await expect(recipient(page)).toHaveValue(bob.address);
  await field(page, 'Amount (ALGO)').fill('1.5');

  await page.getByRole('tab', { name: 'NFTs', exact: true }).click();
  await press(page, 'Harbour Lights #2, #2');
  await press(page, 'Send');
  await showToCamera([`algorand://${bob.address}`]);
  await press(page, "Scan the recipient's QR code");
  await expect(recipient(page).last()).toHaveValue(bob.address);
  await expect(page.getByRole('heading', { name: 'Send NFT' })).toBeVisible();
  await sees(page, /^The recipient asks for a payment on Algorand/);

  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(amount(page).first()).toHaveValue('1.5');
});

test('the scanner refuses invalid pasted texts', async ({ openPhone }) => {
  const { page, showToCamera } = await openPhone();
  await page.context().grantPermissions(['camera', 'clipboard-read', 'clipboard-write']);
  const paste = async (text: string) => {
    await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
    await press(page, 'Paste URI from Clipboard');
  };
  await importWallet(page, alice.mnemonic);
  await showToCamera(['']);
  await press(page, 'Scan QR code');

  for (const [text, message, button] of [
    [' ', 'Clipboard Empty', 'OK'],
    ['algorand://account/import?privatekey=AAAA', 'Account Import QR Code', 'OK'],
    ['https://www.zun-wallet.test/wc?uri=wc%3At%402', 'URL Detected', 'Try Again'],
    ['hello', 'Unsupported QR code format.', 'Try Again'],
    [`zun://${bob.address}?asset=USDC&amount=5000000`, 'Invalid asset ID', 'OK'],
    [`algorand://${bob.address}`, 'Switch Network?', 'Cancel'],
    ['algorand://', 'Address is required for payment', 'OK'],
    ['wc:topic@2', 'Not a valid pairing URI', 'Close'],
  ] as const) {
    await paste(text);
    await sees(page, message);
    await press(page, button);
  }

  // The new screen replaces the scanner
  await paste(` zun://app/${GUESTBOOK}\n`);
  await sees(page, `App #${GUESTBOOK}`);
  await press(page, 'Close');
  await sees(page, 'Account Value');
  await expect(page.getByText('Scan QR Code', { exact: true })).toHaveCount(0);
});

test('without a camera the scanner shows a message, accepts pasted texts and can be closed', async ({
  page,
}) => {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await importWallet(page, alice.mnemonic);
  await press(page, 'Scan QR code');
  await sees(page, 'Please enable camera access to scan QR codes');
  await page.evaluate(() => navigator.clipboard.writeText('hello'));
  await press(page, 'Paste URI from Clipboard');
  await sees(page, 'Unsupported QR code format.');
  await press(page, 'Try Again');
  await press(page, 'Cancel');
  await sees(page, 'Account Value');
});
