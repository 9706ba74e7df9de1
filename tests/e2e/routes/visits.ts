/*
 * Describes how to reach each route and which text proves that it has loaded. A visit is a list of
 * steps, functions that take the visitor and either set the navigation state directly or use the
 * screen as a person would. Steps run in order on one phone per tour, and what they change in the
 * wallet stays. The order of entries therefore matters: FriendsList expects the friend that
 * FriendProfile added, and MessagesInbox must come before NewMessage, which enables messaging.
 */
import { encodeUnsignedTransaction } from 'algosdk';
import { collections } from '../../../devnet/nfts.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { GUESTBOOK } from '../../../devnet/seed/seed.ts';
import type { DApp } from '../../../devnet/walletconnect/dApps.ts';
import type { World } from '../../../devnet/world.ts';
import type { ScreenParamList } from '../../../src/navigation/routes.ts';
import { connect, openLink, payment } from '../support/dApps.ts';
import { setRoutes } from '../support/reactInternals.ts';
import type { Phone } from '../support/phones.ts';
import { typePin } from '../support/wallet.ts';

const { alice, bob, dave } = people;

/**
 * Everything a step may need: the phone itself, plus the devnet's state and the means to create
 * dApps.
 */
export interface Visitor extends Phone {
  world: World;
  /** The devnet's URL */
  url: string;
  /** The id of Alice's account, the only one in the wallet */
  accountId: string;
  newDApp(version: 1 | 2): Promise<DApp>;
}

type Step = (visitor: Visitor) => Promise<unknown>;
/**
 * Main is left out because it is the container of the tabs, which open puts below the other
 * screens.
 */
type Name = Exclude<keyof ScreenParamList, 'Main'> | 'Discover';
/**
 * Makes open accept only parameters that fit the named route. A name that is not in
 * ScreenParamList gets undefined.
 */
type Params<N extends Name> = N extends keyof ScreenParamList ? ScreenParamList[N] : undefined;

/**
 * The constant tuple also supplies the type of a visit's first entry, so a misspelt tour does not
 * compile. Adding a tour here creates another test.
 */
export const tours = [
  'first run',
  'assets',
  'payments',
  'apps',
  'friends',
  'settings',
  'accounts',
  'signer',
] as const;

/** The tour that includes the route, the last text to appear on the screen, and the steps to open it. */
type Visit = [tour: (typeof tours)[number], shows: string | RegExp, ...way: Step[]];

/**
 * The tab and the first screen in it. Home and signer share a tab but start on different screens,
 * as a signer phone has its own home.
 */
const stacks = {
  home: ['Home', 'HomeMain'],
  friends: ['Friends', 'FriendsList'],
  nfts: ['NFTs', 'NFTMain'],
  settings: ['Settings', 'SettingsMain'],
  signer: ['Home', 'AirgapHome'],
} as const;

/** Opens a stack's first screen, and then the given screen. */
const open =
  <N extends Name>(
    stack: keyof typeof stacks | 'root',
    name?: N,
    given?: (visitor: Visitor) => Params<N>,
  ): Step =>
  (visitor) => {
    // The parameters are computed when the step runs, not when the table is built, because the
    // account id and the URL are unknown until then. Without a name nothing is put above the first
    // screen.
    const above = name ? [{ name, params: given?.(visitor) }] : [];
    // Root screens lie above the tabs: open('root', 'QRAccountImport') gives the routes Main and
    // QRAccountImport, side by side.
    if (stack === 'root') return setRoutes(visitor.page, { name: 'Main' }, ...above);
    const [tab, first] = stacks[stack];
    // The first screen stays below the given one: open('home', 'Send') gives Main, in it the tab
    // Home, and in that HomeMain and Send.
    const routes = [{ name: tab, state: { routes: [{ name: first }, ...above] } }];
    return setRoutes(visitor.page, { name: 'Main', state: { routes } });
  };

/**
 * Leaves out Main, so that no tabs lie below the onboarding.
 */
const firstScreen: Step = ({ page }) => setRoutes(page, { name: 'Onboarding' });
/**
 * A string must equal the whole name, but exact has no effect on a regular expression, so
 * /^Received/ finds a row by its beginning. Several rows may match, and a click on more than one
 * element is an error, hence first().
 */
const press =
  (name: string | RegExp): Step =>
  ({ page }) =>
    page.getByRole('button', { name, exact: true }).first().click();
/**
 * Without exact, 'Word 1' would also match a label such as 'Word 10'. SecuritySetup fills the
 * whole phrase into that one field.
 */
const fill =
  (label: string | RegExp, text: string): Step =>
  ({ page }) =>
    page.getByLabel(label, { exact: true }).fill(text);
/**
 * The object holds a link and nothing else, so this works as long as openLink reads no other
 * property of the dApp.
 */
const openAppLink =
  (link: string): Step =>
  ({ page }) =>
    openLink(page, { link } as DApp);
/** Waits for a text in the page's iframe. */
const waitForFrameText =
  (text: string): Step =>
  ({ page }) =>
    page.frameLocator('iframe').getByText(text).waitFor();
/**
 * Passes on the page alone, as typePin does not take a visitor.
 */
const enterPin: Step = ({ page }) => typePin(page);

/**
 * Builds a new request on each call, with its own id and the current time. Bytes are turned into
 * base64, which leaves only strings and numbers in the route's parameters.
 */
function signingRequest({ world }: Visitor) {
  // In millionths: RemoteSignerTransactionReview waits for this amount as 2.500000.
  const txn = payment(world.chains.zun, 2_500_000);
  const base64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64');
  // A single transaction at index 0, to be signed by Alice, whose account is the one in the
  // wallet.
  const txns = [{ i: 0, b: base64(encodeUnsignedTransaction(txn)), s: alice.address }];
  const [id, gh] = [crypto.randomUUID(), base64(txn.genesisHash!)];
  return { v: 1, t: 'req' as const, id, ts: Date.now(), net: txn.genesisID!, gh, txns };
}

/**
 * Send, TransactionConfirmation and TransactionResult share this beginning. Each starts again from
 * the empty form, so none depends on where the previous visit ended.
 */
const toSend = [
  open('home', 'Send'),
  fill('Recipient Address or Name', 'bob.zun'),
  fill(/^Amount/, '1.5'),
];
const toConfirmation = [...toSend, press('Send Transaction')];
/** Swaps the token with the most decimals. */
const toSwap = [
  open('home', 'Swap', () => ({ assetId: 40200001 })),
  fill('Amount to pay', '123456.123456789012345678'),
];
const toClaims = open('home', 'ClaimableTokens');
/**
 * SignatureDisplay repeats these steps and then signs, so it gets a request with another id than
 * the review before it.
 */
const toReview = open('signer', 'RemoteSignerTransactionReview', (visitor) => ({
  request: signingRequest(visitor),
}));
/**
 * The online wallet's side of the same exchange: it displays the request, and SignatureScanner
 * goes on from here to scan the response.
 */
const toRequestCode = open('root', 'SignRequestDisplay', (visitor) => ({
  request: signingRequest(visitor),
}));
/**
 * One code with two addresses on separate lines, neither of them Alice's. AccountImportPreview
 * therefore expects '2 of 2 selected'. The code must be in front of the camera before the scanner
 * opens.
 */
const showAccountCode: Step = ({ showToCamera }) =>
  showToCamera([`${bob.address}\n${dave.address}`]);
/**
 * Only opens the link, so the proposal stays on the screen, whereas connectDApp goes through with
 * the connection.
 */
const offerDApp: Step = async ({ page, newDApp }) => openLink(page, await newDApp(2));
const connectDApp: Step = async ({ page, newDApp }) => connect(page, await newDApp(1));
const requestUnsupportedMethod: Step = async ({ page, newDApp }) => {
  const dApp = await connect(page, await newDApp(2));
  // Not awaited, as the step has to end while the request is on the screen. The catch is needed
  // because an unhandled rejection would fail the run.
  dApp.request('algo_signData', []).catch(() => {});
};
/**
 * The spread makes a new object, so the world's own collection does not receive the owner count.
 */
const firstCollection = ({ world }: Visitor) => ({
  collection: { ...collections(world.chains.zun)[0]!, uniqueOwners: 2 },
});

/** The type requires an entry for every route. */
// prettier-ignore
export const visits: Record<Name, Visit> = {
  Onboarding: ['first run', 'Continue without account', firstScreen],
  CreateWallet: ['first run', '25', firstScreen, press('Create New Account')],
  MnemonicImport: ['first run', 'Enter your 25-word recovery phrase', firstScreen, press('Import Account')],
  SecuritySetup: ['first run', 'Complete Setup', firstScreen, press('Import Account'), fill('Word 1', alice.mnemonic), press('Import Account')],

  CreateAccount: ['accounts', /Account/, open('settings', 'CreateAccount')],
  AddWatchAccount: ['accounts', /Watch/, open('settings', 'AddWatchAccount')],
  LedgerAccountImport: ['accounts', /Ledger/, open('root', 'LedgerAccountImport')],
  QRAccountImport: ['accounts', /QR/, open('root', 'QRAccountImport')],
  RekeyAccount: ['accounts', /Rekey/, open('settings', 'RekeyAccount', ({ accountId }) => ({ accountId }))],
  RemoteSignerSettings: ['accounts', 'Import from Signer', open('settings', 'RemoteSignerSettings')],
  ImportRemoteSigner: ['accounts', /Scan/, open('settings', 'ImportRemoteSigner')],
  SignRequestDisplay: ['accounts', 'Scan Response', toRequestCode],
  SignatureScanner: ['accounts', /Scan/, toRequestCode, press('Scan Response')],
  AccountImportPreview: ['accounts', '2 of 2 selected', open('home'), showAccountCode, open('root', 'QRAccountImport')],

  HomeMain: ['assets', 'USDC', open('home')],
  MultiNetworkAsset: ['assets', 'Balances by Network', open('home'), press(/^USDC, /)],
  AssetDetail: ['assets', /^Received/, open('home', 'AssetDetail', ({ accountId }) => ({ accountId, assetId: 0, assetName: 'ZUN' }))],
  TransactionHistory: ['assets', /^Received/, open('home'), press('History')],
  TransactionDetail: ['assets', 'Confirmed', open('home'), press('History'), press(/^Received/)],
  AccountInfo: ['assets', /Balance/, open('home', 'AccountInfo')],
  NFTMain: ['assets', 'Night Birds #1', open('nfts')],
  NFTDetail: ['assets', 'Token Information', open('nfts'), press(/^Harbour Lights #2/)],
  CollectionDetail: ['assets', 'Harbour Lights #1', open('nfts', 'CollectionDetail', firstCollection)],

  Receive: ['payments', 'Tap to copy', open('home', 'Receive')],
  Send: ['payments', /^Total:/, ...toSend],
  TransactionConfirmation: ['payments', 'Confirm & Send', ...toConfirmation],
  TransactionResult: ['payments', 'Transaction Sent!', ...toConfirmation, press('Confirm & Send'), enterPin],
  Swap: ['payments', /^Minimum/i, ...toSwap],
  UniversalTransactionSigning: ['payments', 'You send', ...toSwap, press('Review Swap')],
  ClaimableTokens: ['payments', 'Stardust', toClaims],
  ClaimToken: ['payments', '0.001000 ZUN', toClaims, press(/^Stardust from/)],
  ClaimAllConfirmation: ['payments', /^[\d.]+ ZUN$/, toClaims, press(/^Claim All/)],

  Discover: ['apps', 'Home', open('home'), press('Open menu'), press('Discover Zun'), waitForFrameText('Connect an application')],
  WebView: ['apps', 'Zun', open('home', 'WebView', ({ url }) => ({ url: `${url}/discover`, title: 'Zun' }))],
  QRScanner: ['apps', 'Paste URI from Clipboard', open('home'), press('Scan QR code')],
  KeyregConfirm: ['apps', 'Go Offline', open('home'), openAppLink(`zun://${alice.address}?type=keyreg`)],
  AppCallConfirm: ['apps', String(GUESTBOOK), open('home'), openAppLink(`zun://${alice.address}?type=appl&app=${GUESTBOOK}`)],
  AppInfoModal: ['apps', /Creator/, open('home'), openAppLink(`zun://app/${GUESTBOOK}`)],
  WalletConnectPairing: ['apps', /onnect/, open('root', 'WalletConnectPairing', () => ({ uri: 'wc:' }))],
  WalletConnectError: ['apps', /onnect/, open('home'), openAppLink('wc:nothing@2')],
  WalletConnectSessionProposal: ['apps', 'Tip Jar', open('home'), offerDApp],
  WalletConnectSessions: ['apps', /^Expires/, open('settings', 'WalletConnectSessions'), connectDApp],
  WalletConnectTransactionRequest: ['apps', 'ALGO_SIGNDATA', open('home'), requestUnsupportedMethod],

  AddFriend: ['friends', 'bob.zun', open('friends', 'AddFriend', () => ({ initialQuery: 'bob' }))],
  FriendProfile: ['friends', 'Private Notes', open('friends', 'AddFriend', () => ({ initialQuery: 'bob' })), press('Add bob.zun'), press('View Profile')],
  FriendsList: ['friends', 'bob.zun', open('friends')],
  MyProfile: ['friends', 'alice.zun', open('friends'), press('My Profile')],
  AccountSearch: ['friends', /Search/, open('home', 'AccountSearch')],
  MessagesInbox: ['friends', 'Enable Messaging', open('friends', 'MessagesInbox')],
  NewMessage: ['friends', 'bob.zun', open('friends', 'MessagesInbox'), press('Enable Messaging'), enterPin, press('New Message')],
  Chat: ['friends', /hasn't enabled/, open('friends', 'Chat', () => ({ friendAddress: bob.address, friendIlumoName: 'bob.zun' }))],

  SettingsMain: ['settings', 'Show Recovery Phrase', open('settings')],
  SecuritySettings: ['settings', 'Auto-Lock Timeout', open('settings'), press('Security Settings')],
  ChangePin: ['settings', /PIN/, open('settings', 'ChangePin')],
  ShowRecoveryPhrase: ['settings', '25', open('settings', 'ShowRecoveryPhrase'), enterPin],
  NotificationSettings: ['settings', 'Incoming ZUN', open('settings'), press('Push Notifications')],
  ExperimentalFeatures: ['settings', 'Feedback is welcome!', open('settings'), press('Experimental Features')],
  BackupWallet: ['settings', "What's Included", open('settings'), press('Backup Wallet')],
  RestoreWallet: ['settings', 'Select Backup File', open('settings'), press('Restore from Backup')],
  AboutScreen: ['settings', /Version/, open('settings', 'AboutScreen')],

  AirgapHome: ['signer', 'Signing Accounts (1)', open('signer')],
  ExportAccounts: ['signer', /Export/, open('signer'), press('Export Accounts')],
  ImportFromOnlineWallet: ['signer', 'Start Scanning', open('signer'), press('Import from Wallet')],
  SignRequestScanner: ['signer', /Scan/, open('signer'), press('Scan Signing Request')],
  RemoteSignerTransactionReview: ['signer', '2.500000', toReview],
  SignatureDisplay: ['signer', 'Transaction Signed', toReview, press('Sign'), enterPin],
};
