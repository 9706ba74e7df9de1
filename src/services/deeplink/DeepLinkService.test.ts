/*
 * Runs links and notification taps through DeepLinkService with a fake wallet around it, and
 * checks what the user would see: opened screens, dialogs, pairings, and the network and account
 * afterwards. setUp builds the service and a results object that the fake host both writes to and
 * reads from. The tests cover valid links, refused links, network switches, WalletConnect, and
 * what is held back while the app is locked. Links are awaited through handleUrl, while taps and
 * received links return nothing to wait for and are polled with until.
 */
import { showDialog } from '@/platform/dialogs/dialogs';
import type { WalletRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { encodeBase64Url } from '@/utils/uris/base64Url';
import { people } from '~/devnet/seed/inhabitants';
import { onlyOpensWallet } from './arc0090/parser';
import { ZERO_ADDRESS } from './arc0090/types';
import { DeepLinkService } from './DeepLinkService';
import type { LinkHost, LinkRoute } from './types';

jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));

const zun = 'zun-mainnet';
const algorand = 'algorand-mainnet';
const [alice, bob] = [people.alice.address, people.bob.address];
/**
 * Names the network in a `gh:` part. The tests use it whole, cut to 32 characters, and with its
 * last character changed, which has to be refused.
 */
const algorandHash = 'wGHE2Pwdvd7S12BL5FaOP20EGYesN73ktiC1qzkkit8';
/**
 * The first whole number that a JavaScript number can't hold: it would silently round to 2 ** 53,
 * and the link would point to another asset or application.
 */
const tooLarge = 2n ** 53n + 1n;
const key = 'zun-msg-key:v1:AAAA';
/**
 * Has both keys but no rounds and no dilution, so the tests append these to complete or spoil it.
 */
const online = `zun://${alice}?type=keyreg&votekey=v&selkey=s`;
const zeroKey = encodeBase64Url(new Uint8Array(32));

/** Starts the service on the Zun network. The user presses `button` in dialogs, or the last one if it doesn't exist. */
function setUp(changes: Partial<LinkHost> = {}, button?: string) {
  // Network and account are changed by the fake host and read back by it, so a switch made for a
  // link is visible to the steps that follow.
  const results = {
    opened: [] as LinkRoute[],
    dialogs: [] as string[],
    paired: [] as string[],
    network: zun as NetworkId,
    account: 'a',
  };
  // Answers at once, inside the call, so no dialog stays open unless a test replaces this mock. A
  // dialog without buttons is recorded and nothing is pressed.
  jest.mocked(showDialog).mockImplementation((title, message, buttons = []) => {
    results.dialogs.push(`${title}: ${message}`);
    (buttons.find(({ text }) => text === button) ?? buttons.at(-1))?.onPress?.();
  });
  const accounts = [
    { id: 'a', address: alice },
    { id: 'b', address: bob },
  ];
  // A new service for each call, so that links or taps kept by one don't reach the next.
  const router = new DeepLinkService();
  // `changes` is spread last and overrides single host functions. A replaced function no longer
  // updates the results.
  router.initialize({
    whenReady: async () => true,
    open: (route) => void results.opened.push(route),
    currentNetwork: () => results.network,
    switchNetwork: async (networkId) => void (results.network = networkId),
    readWallet: async () => ({ accounts, activeAccountId: results.account }) as WalletRecord,
    setActiveAccount: async (id) => void (results.account = id),
    isMessagingEnabled: () => true,
    isAssetName: (text) => text === 'ZUN',
    pair: async (uri) => void results.paired.push(uri),
    ...changes,
  });
  return { router, results };
}

/**
 * Gives pending promises time to run between two looks. If the condition never holds, the test
 * ends by Jest's timeout.
 */
async function until(isSo: () => boolean) {
  while (!isSo()) await new Promise((resolve) => setTimeout(resolve, 1));
}

/**
 * What the code passes to the console, one entry for each argument. It starts empty in each test,
 * so a search in it covers that test alone.
 */
let logged: unknown[];
beforeEach(() => {
  logged = [];
  for (const level of ['log', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation((...parts) => void logged.push(...parts));
  }
});

// The first link covers several rules at once. The label is decoded twice, from `B%2520b` over
// `B%20b` to `B b`; xnote wins over note; asset 0 means the network's own coin, so no asset is
// passed; and the text after the second question mark changes neither fee nor amount. The second
// link shows that an amount with a fraction is dropped, a plus becomes a space, a broken escape
// stays as it is, and the part after # is ignored. In the application call, the first id is the
// one called and later valid ones become foreign apps.
test.each<[string, string, object]>([
  [
    `zun://${bob}?amount=10000000000000000&asset=0&label=B%2520b&note=n&xnote=100%25&fee=2000?amount=1`,
    'Send',
    {
      recipient: bob,
      amount: '10000000000000000',
      asset: undefined,
      label: 'B b',
      note: '100%',
      isXnote: true,
      fee: '2000',
      source: 'link',
    },
  ],
  [
    `doveroredu://${bob}?amount=1.5&note=a+b%ZZ%FF#note=c`,
    'Send',
    { amount: undefined, note: 'a b%ZZ\ufffd', isXnote: false },
  ],
  [
    `ZUN://${bob}?AMOUNT=5&ASSET=7&NOTE=N`,
    'Send',
    { recipient: bob, amount: '5', asset: '7', note: 'N' },
  ],
  ['algorand://net:mainnet?asset=7', 'Send', { recipient: undefined, asset: '7' }],
  [
    `zun://send?to=${alice}&to=${bob}&amount=5&note=n`,
    'Send',
    { recipient: bob, amount: '5', note: 'n', source: 'link' },
  ],
  [`zun://${alice}?type=keyreg&fee=2000`, 'KeyregConfirm', { isOnline: false, fee: 2000 }],
  [
    `${online}&votefst=0&votelst=10&votekd=3&note=n&xnote=x`,
    'KeyregConfirm',
    { isOnline: true, votekey: 'v', selkey: 's', votefst: 0, votelst: 10, votekd: 3, note: 'x' },
  ],
  [
    `zun://?type=appl&app=12&app=x&app=13&method=f((bool,byte[]))void&arg=b&arg=a&box=Zw&asset=5&account=${bob}&account=no`,
    'AppCallConfirm',
    {
      senderAddress: ZERO_ADDRESS,
      appId: 12,
      foreignApps: [13],
      args: ['b', 'a'],
      boxes: ['Zw'],
      foreignAssets: [5],
      foreignAccounts: [bob],
    },
  ],
  [
    'zun://app/7?type=keyreg&global=Zw&algorandaddress=no&tealcode',
    'AppInfoModal',
    { appId: 7, queryParams: { global: 'Zw', algorandaddress: undefined, tealcode: true } },
  ],
  ['zun://asset/7?total', 'AssetDetail', { assetId: 7, assetName: 'Asset 7', accountId: 'a' }],
])('%s opens %s', async (link, screen, params) => {
  const { router, results } = setUp();
  expect(await router.handleUrl(link)).toBe(true);
  // Exactly one screen has to open, as toMatchObject also compares the length of arrays. Extra
  // members in the params are allowed.
  expect(results).toMatchObject({
    opened: [{ screen, params: { ...params, networkId: zun } }],
    dialogs: [],
  });
});

// The columns are the query, whether a token was chosen in the form, and whether the code is
// accepted without a question. An amount of 0 counts as asking for nothing, but an amount of 5 or
// an asset doesn't. Without a chosen token, even a bare address leads to the question.
test.each([
  ['', true, true],
  ['?amount=0', true, true],
  ['?amount=5', true, false],
  ['?asset=7', true, false],
  ['', false, false],
])(
  'a code of the other network, scanned in a form, only leaves the network if it asks for nothing else than what was chosen: %j, %s',
  async (query, hasChosenToken, staysOnNetwork) => {
    // Cancel is pressed if a dialog appears, so a code that needs a switch ends with false and no
    // screen.
    const { router, results } = setUp({}, 'Cancel');
    const form = { tab: 'NFTs', hasChosenToken } as const;
    expect(await router.testDeepLink(`algorand://${bob}${query}`, form)).toBe(staysOnNetwork);
    expect(results.dialogs).toEqual(
      staysOnNetwork ? [] : [expect.stringMatching(/^Switch Network/)],
    );
    // The route keeps the tab of the form but carries the network of the code.
    const params = { recipient: bob, networkId: algorand, source: 'scan' };
    expect(results.opened).toMatchObject(
      staysOnNetwork ? [{ tab: 'NFTs', screen: 'Send', params }] : [],
    );
  },
);

/**
 * Fragments of the messages; the test looks for them inside the dialog text.
 */
const unknown = 'not of a kind that Zun Wallet can open';
const unknownNetwork = 'Unknown Network';
const partial = 'Vote key and selection key are required';

// Several rows sit right at a limit. The amount is one above 10000000000000000, which an earlier
// test accepts. Sixteen arguments are too many once a method is given, because its selector takes
// the first of the 16 places. `constructor` is a member of every plain object, so a careless
// lookup would find it as a network or scheme. Of the web addresses, one merely begins with the
// wallet's host, and one has it before an @, where it is a user name and not the host.
test.each([
  [`algorand://${bob}?asset=USDC&amount=5000000`, 'Invalid Payment Request: Invalid asset ID'],
  [`zun://${bob}?asset=&amount=5`, 'Invalid asset ID'],
  [`zun://${bob}?asset=${tooLarge}`, 'Invalid asset ID'],
  [`zun://${bob}?amount=10000000000000001`, 'Amount exceeds maximum allowed'],
  [`zun://${bob}?fee=${tooLarge}`, 'Fee exceeds maximum allowed'],
  ['zun://?amount=1', 'Address is required for payment'],
  [`algorand://net:testnet/${bob}?amount=1`, unknownNetwork],
  [`zun://net:constructor/${bob}`, unknownNetwork],
  [`zun://net:/${bob}`, unknownNetwork],
  [`zun://gh:${algorandHash.slice(0, 42)}A/${bob}`, unknownNetwork],
  [`zun://${alice}?type=keyreg&votekey=v`, partial],
  [`zun://${alice}?type=keyreg&sprfkey=p`, partial],
  [`zun://${alice}?type=keyreg&votekey=&selkey=`, partial],
  [`${online}&votefst=1&votelst=2`, 'Key dilution is required for online keyreg'],
  [`${online}&votefst=0&votelst=9&votekd=0`, 'Key dilution is required for online keyreg'],
  ...[
    `votekey=${zeroKey}&selkey=s`,
    `votekey=v&selkey=${zeroKey}`,
    `votekey=v&selkey=s&sprfkey=${zeroKey}`,
  ].map((keys) => [
    `zun://${alice}?type=keyreg&${keys}&votefst=0&votelst=9&votekd=1`,
    'Invalid Key Registration Request: A participation key consists of zeros',
  ]),
  [`${online}&votefst=10&votelst=9&votekd=1`, 'First valid round must be less than last'],
  [`${online}&votefst=1&votelst=${tooLarge}&votekd=1`, 'too large'],
  [`zun://?type=appl&app=${tooLarge}`, 'Invalid application ID'],
  [`zun://?type=appl&app=1&asset=${tooLarge}`, 'Invalid asset ID'],
  [`zun://?type=appl&app=1&fee=${tooLarge}`, 'Fee exceeds maximum allowed'],
  [`zun://?type=appl&app=1${'&arg=b'.repeat(17)}`, 'at most 16 arguments'],
  [`zun://?type=appl&app=1&method=f()void${'&arg=b'.repeat(16)}`, 'at most 16 arguments'],
  [`zun://?type=appl&app=1${'&box=b'.repeat(5000)}`, 'at most 16 arguments'],
  ['zun://?type=appl&app=1&method=1f()', 'Invalid method signature format'],
  ['zun://?type=appl&app=1&method=f()void%E2%80%8B', 'Invalid method signature format'],
  ...[
    `zun://${alice}?xnote=${key}`,
    `zun://${alice}?note=${key}&xnote=Rent`,
    `zun://${alice}?note=${encodeURIComponent(encodeURIComponent(key))}`,
    `zun://send?to=${bob}&note=${encodeURIComponent('zun-msg:v2:AAAA')}`,
    `zun://${alice}?type=keyreg&note=${key}`,
    `${online}&votefst=1&votelst=2&votekd=1&note=${key}`,
    `zun://?type=appl&app=1&xnote=${key}`,
  ].map((link) => [link, 'note would use your private messages']),
  [`zun://app/${tooLarge}`, 'Invalid application ID'],
  [`zun://asset/${tooLarge}`, 'Invalid asset ID'],
  ['zun://?type=appl&app=x', unknown],
  ['zun://?type=keyreg', unknown],
  ['zun://app/1x', unknown],
  [`zun://${bob.slice(1)}A`, unknown],
  [`zun://SEND?to=${bob}`, unknown],
  ['zun://connect', unknown],
  ['WC:topic@2', unknown],
  ['constructor:', unknown],
  ['', unknown],
  ['https://www.zun-wallet.test.evil.example/wc?uri=wc:t@2', unknown],
  ['https://www.zun-wallet.test@evil.example/wc?uri=wc:t@2', unknown],
  ['https://www.zun-wallet.test/other?uri=wc:t@2', unknown],
  [`https://www.zun-wallet.test/wc?uri=zun://${bob}`, unknown],
] as [string, string][])('%s is refused and changes nothing: %s', async (link, message) => {
  const { router, results } = setUp();
  expect(await router.handleUrl(link)).toBe(false);
  // Compares the whole list, so a second dialog would fail the test too.
  expect(results.dialogs).toEqual([expect.stringContaining(message)]);
  expect(results).toMatchObject({ opened: [], paired: [], network: zun });
});

// The browser's name may be there, encoded or not. Another parameter or an address makes the link
// a request of its own.
test.each([
  ['algorand://', true],
  ['algorand://?browser=Samsung%20Internet', true],
  ['algorand://?browser=Opera GX', true],
  ['algorand://?browser=Chrome&asset=7', false],
  ['algorand://?asset=7', false],
  [`algorand://${bob}`, false],
])('%s is a link that only opens the wallet: %s', (link, isSo) => {
  expect(onlyOpensWallet(link)).toBe(isSo);
});

test('random links open either one screen or one dialog', async () => {
  const starts = ['zun://', `zun://${bob}?`, 'zun://send?', 'zun://?type=appl&app=1&', 'https://'];
  // The first string is spread into single characters, among them a zero character, a line break
  // and half of a surrogate pair, which encoding functions can't handle.
  const pieces = [...'%?&=#/+9\0\n\ud800', '%E0', 'note=', 'amount=', 'method=', 'net:', 'app/'];
  // A fixed seed gives the same links in each run, so a failure can be repeated. The products stay
  // below 2 ** 53 and are exact. The first step gives 48271, whose remainder by 5 is 1, so the
  // first link is the second start, a payment to Bob.
  let seed = 1;
  const any = (list: string[]) => list[(seed = (seed * 48_271) % 2_147_483_647) % list.length]!;
  // Links have 1 to 12 parts, growing with the round and starting over after twelve. The first
  // part is a start and the others are pieces.
  const links = Array.from({ length: 500 }, (_, round) =>
    Array.from({ length: 1 + (round % 12) }, (_, at) => any(at ? pieces : starts)).join(''),
  );
  // The extra link has an amount of five million digits, so an answer must also come for a very
  // long input.
  for (const link of [...links, `zun://${bob}?amount=${'9'.repeat(5_000_000)}`]) {
    const { router, results } = setUp();
    const isRouted = await router.handleUrl(link);
    expect([results.opened.length, results.dialogs.length]).toEqual(isRouted ? [1, 0] : [0, 1]);
  }
  // The counts alone wouldn't reveal an error that was caught and logged. The search compares
  // whole console arguments, not parts of them.
  expect(logged).not.toContain('Error handling deep link:');
});

describe('a link for the other network', () => {
  test.each([
    'algorand://',
    'zun://net:ALGORAND/',
    `zun://gh:${algorandHash}/`,
    `zun://gh:${algorandHash.slice(0, 32)}/`,
  ])('%s switches with consent', async (start) => {
    // Without a named button the last one is pressed, which here is the one that agrees to the
    // switch.
    const { router, results } = setUp();
    await router.handleUrl(`${start}${bob}?amount=1`);
    expect(results).toMatchObject({
      dialogs: [expect.stringContaining("is for Algorand, but you're currently on Zun Network")],
      network: algorand,
      opened: [{ params: { recipient: bob, networkId: algorand } }],
    });
  });

  test('opens nothing if the user declines or the switch fails', async () => {
    // The host reports Algorand throughout, so here the `zun:` link is the one for the other
    // network.
    const declined = setUp({ currentNetwork: () => algorand }, 'Cancel');
    expect(await declined.router.handleUrl(`zun://send?to=${bob}&amount=1`)).toBe(false);
    expect(declined.results.opened).toEqual([]);

    const { router, results } = setUp({ switchNetwork: () => Promise.reject(new Error('full')) });
    expect(await router.handleUrl(`algorand://${bob}`)).toBe(false);
    // The first dialog asked for consent, so the report of the failure is the second.
    expect(results.dialogs[1]).toMatch(/^Network Switch Failed: Failed to switch to Algorand/);
    expect(results.opened).toEqual([]);
  });
});

test('no link opens a screen or switches the network before the wallet is set up', async () => {
  const { router, results } = setUp({ whenReady: async () => false });
  expect(await router.handleUrl(`algorand://${bob}`)).toBe(false);
  // The link is for the other network, yet this is the single dialog: the check for a wallet comes
  // before the question about switching.
  expect(results.dialogs).toEqual([expect.stringContaining('Wallet Not Set Up')]);
  expect(results).toMatchObject({ opened: [], network: zun });
});

// The fake host knows one asset name, ZUN. Other text is left out of the title, but Receive still
// opens, so the link counts as handled.
test.each([
  ['ZUN', 'ZUN'],
  ['your ZUN.%0A%0AThey are on hold', undefined],
  ['', undefined],
])('only the name of an asset gets into the title of Receive: %s', async (text, assetName) => {
  const { router, results } = setUp();
  expect(await router.handleUrl(`zun://receive?assetName=${text}`)).toBe(true);
  expect(results.opened).toEqual([{ tab: 'Home', screen: 'Receive', params: { assetName } }]);
});

test('while the dialog of one link is open, other links are ignored', async () => {
  const { router, results } = setUp();
  let answer!: () => void;
  // Replaces the mock from setUp, so it has to come after that call. It keeps the answer for later
  // instead of pressing a button, which leaves the dialog open.
  jest.mocked(showDialog).mockImplementation((title, _, buttons = []) => {
    results.dialogs.push(title);
    answer = () => buttons.at(-1)!.onPress!();
  });
  const first = router.handleUrl(`algorand://${bob}?amount=1`);
  // The dialog appears some steps after the call. Without this wait, the other links could arrive
  // before it is open.
  await until(() => results.dialogs.length > 0);
  // On their own, these would ask for a switch, report an invalid application, and report an
  // unknown link. None may add a dialog now.
  const others = [`algorand://${alice}?amount=2`, 'zun://app/x', 'broken:'];
  expect(await Promise.all(others.map((link) => router.handleUrl(link)))).toEqual([
    false,
    false,
    false,
  ]);
  answer();
  expect(await first).toBe(true);
  // The amount of 1 shows that the answer went to the first link and not to the one with 2.
  expect(results).toMatchObject({
    dialogs: ['Switch Network?'],
    opened: [{ params: { amount: '1' } }],
  });
});

test('WalletConnect links inside other links are paired, and no key is logged', async () => {
  // The key in the link and the private key further down share one word, so a single search finds
  // either in the log.
  const uri = 'wc:topic@2?relay-protocol=irn&symKey=SECRET';
  const wrapped = encodeURIComponent(uri);
  const { router, results } = setUp();
  // The first four carry the same pairing link: bare, encoded once in two places, and encoded
  // twice. The last two have nothing to pair but contain the word that must stay out of the log.
  for (const link of [
    uri,
    `zun://connect?wc_uri=${wrapped}`,
    `https://www.zun-wallet.test/wc?uri=${wrapped}`,
    `https://www.zun-wallet.test/wcx?uri=${encodeURIComponent(wrapped)}#top`,
    'algorand://account/import?privatekey=SECRET',
    'SECRET:x',
  ]) {
    await router.handleUrl(link);
  }
  expect(results.paired).toEqual([uri, uri, uri, uri]);

  // A failed pairing opens a screen with the reason instead of a dialog, and the link counts as
  // not handled.
  const failing = setUp({ pair: () => Promise.reject(new Error('Pairing failed: no relay')) });
  expect(await failing.router.handleUrl(uri)).toBe(false);
  expect(failing.results.opened).toEqual([
    { screen: 'WalletConnectError', params: { error: 'Pairing failed: no relay' } },
  ]);
  // Covers both services, since the log is emptied before a test and not between them.
  expect(logged.join()).not.toContain('SECRET');
});

test.each([
  [1, ''],
  [2, '?requestId=1&sessionTopic=t'],
])(
  'the link with which a version %d dApp opens the wallet for its request shows no error',
  async (_, query) => {
    const { router, results } = setUp();
    await router.handleUrl(`https://www.zun-wallet.test/wc${query}`);
    // There is no uri to pair, yet no dialog may appear, unlike for other web links that the
    // wallet refuses.
    expect(results).toMatchObject({ dialogs: [], opened: [], paired: [] });
  },
);

test('while the app is locked, the latest tap and the latest link are kept, and opened once in this order', async () => {
  const { router, results } = setUp();
  // Replaced by the next link before the app is unlocked, so asset 1 doesn't open. The payment tap
  // is replaced by the message tap in the same way.
  router.receiveLink('zun://asset/1');
  router.receiveLink('zun://receive?assetName=ZUN&accountId=b');
  router.receiveTap({ type: 'payment' });
  router.receiveTap({ type: 'message', sender: people.dave.address, receiver: bob });
  router.setUnlockState(false);
  // The first unlock delivers what was kept. The second must find nothing left, or the screens
  // would open twice.
  for (const isUnlocked of [true, false, true]) router.setUnlockState(isUnlocked);
  await until(() => results.opened.length >= 3);
  expect(results.account).toBe('b');
  // The message tap opens two screens, the inbox below the chat, and comes before the link
  // although the link was received earlier.
  expect(results.opened).toEqual([
    { tab: 'Friends', screen: 'MessagesInbox' },
    { tab: 'Friends', screen: 'Chat', params: { friendAddress: people.dave.address } },
    { tab: 'Home', screen: 'Receive', params: { assetName: 'ZUN' } },
  ]);
});

// Carol isn't among the accounts of setUp. Bob is, but messages are turned off there. Both taps
// lead to the home screen, and the active account stays the same.
test.each([
  ['an account that was removed from the wallet', people.carol.address, true],
  ['a user who has disabled messages', bob, false],
])(
  'a tap on a message for %s does not open a chat with another account',
  async (_, receiver, isMessagingEnabled) => {
    const { router, results } = setUp({ isMessagingEnabled: () => isMessagingEnabled });
    router.setUnlockState(true);
    router.receiveTap({ type: 'message', sender: people.dave.address, receiver });
    await until(() => results.opened.length > 0);
    expect([results.opened, results.account]).toEqual([[{ tab: 'Home', screen: 'HomeMain' }], 'a']);
  },
);

test('a tap opens the screen for its type, or nothing for a message with an invalid sender', async () => {
  const { router, results } = setUp();
  // Kept because the app is still locked, then dropped by forgetPending, so unlocking must not
  // open Receive.
  router.receiveLink('zun://receive');
  router.forgetPending();
  router.setUnlockState(true);
  // Turning this sender into text would throw, as its toString isn't a function. The tap has to be
  // ignored without stopping the two after it.
  router.receiveTap({ type: 'message', sender: { toString: 1 }, receiver: bob });
  router.receiveTap({ type: 'arc72' });
  router.receiveTap({});
  await until(() => results.opened.length >= 2);
  // Three taps give two screens: the message opens none, and a tap without a type leads to Main.
  // The account stays the same although the message named Bob as its receiver.
  expect(results.opened).toEqual([{ tab: 'Home', screen: 'HomeMain' }, { screen: 'Main' }]);
  expect(results.account).toBe('a');
});
