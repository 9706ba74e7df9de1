/*
 * Runs the app's screens and services against a devnet and checks, for each kind of account on
 * each network, what the user must confirm with for each action, or how the app refuses it. The
 * table holds the expectations, and each of its rows becomes a block of tests with one account of
 * its own. Within a block the tests run in the order of the columns and build on the same account,
 * so the rekey has to stay last. The devnet, the signer phone and the app are started once and
 * shared by all blocks.
 */
import { type Devnet, startDevnet } from '~/devnet/devnet';
import type { NetworkKey } from '~/devnet/networks';
import type { AccountRecord } from '../../src/services/model/types';
import type { Kind } from './accounts';
import type { Action } from './actions';
import { type SignerPhone, startSignerPhone } from './signerPhone';

/* eslint-disable @typescript-eslint/no-require-imports -- a mock's factory can't use imports */
jest.mock('@gorhom/bottom-sheet', () => require('@gorhom/bottom-sheet/mock'));
jest.mock('../../src/platform/ledger/ledgerTransports', () =>
  require('../../src/platform/ledger/ledgerTransports.web'),
);
// Subscribing returns a function that does nothing, for callers that unsubscribe later.
jest.mock('../../src/platform/push/pushService', () => ({
  pushService: { onReceived: () => () => {} },
}));
// Without biometrics the app has to ask for the PIN, which the table expects.
jest.mock('../../src/stores/auth/AuthProvider', () => ({
  useAuth: () => ({ authState: { biometricEnabled: false } }),
}));
// The two phones exchange texts directly. Codes and camera are tested in tests/e2e
jest.mock('../../src/components/qr/AnimatedQRCode', () => ({ AnimatedQRCode: 'Code' }));
// React renders a component that is only a string as a plain element of that name, so no camera is
// needed.
jest.mock('../../src/components/qr/InlineScanner', () => ({ InlineScanner: 'Scanner' }));

jest.setTimeout(400_000); // the first tests compile most of the app

/** What the user has to confirm with, or the message with which the app refuses the action. */
type Expected = string[] | RegExp;

/**
 * These lists are compared with what was really asked, including the order and repetitions: a
 * second request for the PIN would fail the test.
 */
const pin = ['PIN'];
const ledger = ['Ledger'];
/** An opt-in always asks for the PIN first. */
const both = ['PIN', 'Ledger'];
const signer = ['signer phone'];
const noAssets = /air-gapped signer, with which assets cannot be added/;
const noKeyreg = /Unsupported transaction type for remote signing: keyreg/;
const noCall = /Unsupported transaction type for remote signing: appl/;
/**
 * Either message will do, so the cells don't tell which of the two reasons applied.
 */
const noChat = /Only standard accounts can use encrypted|messages are signed on this phone/;
const noSend = /This is a watch-only account/;
/**
 * For an account whose rekey lets the phone sign on Algorand but not on Zun. A purely watched
 * account gets the message above instead.
 */
const notHere = /this wallet cannot sign for this account/;
const noKey = /Watch accounts cannot sign transactions/;
const unshared = /not for an account that is connected to this dApp/;
/** Claims and messages exist on the Zun network only. */
const _ = undefined;

// prettier-ignore
const columns: Action[] =
              ['send', 'optIn',  'swap', 'claim', 'dApp',   'keyreg', 'call', 'message', 'rekey'];
// prettier-ignore
const table: Record<Kind, Record<NetworkKey, (Expected | undefined)[]>> = {
  'on the phone': {
    zun:      [pin,    pin,      pin,    pin,     pin,      pin,      pin,    pin,       pin],
    algorand: [pin,    pin,      pin,    _,       pin,      pin,      pin,    _,         pin],
  },
  'on a Ledger': {
    zun:      [ledger, both,     ledger, ledger,  ledger,   ledger,   ledger, noChat,    ledger],
    algorand: [ledger, both,     ledger, _,       ledger,   ledger,   ledger, _,         ledger],
  },
  'on a signer': {
    zun:      [signer, noAssets, signer, signer,  signer,   noKeyreg, noCall, noChat,    signer],
    algorand: [signer, noAssets, signer, _,       signer,   noKeyreg, noCall, _,         signer],
  },
  'watched': {
    zun:      [noSend, noKey,    noKey,  noKey,   unshared, noKey,    noKey,  noChat,    noKey],
    algorand: [noSend, noKey,    noKey,  _,       unshared, noKey,    noKey,  _,         noKey],
  },
  'on a Ledger, rekeyed to the phone on Zun': {
    zun:      [pin,    pin,      pin,    pin,     pin,      pin,      pin,    noChat,    pin],
    algorand: [ledger, both,     ledger, _,       ledger,   ledger,   ledger, _,         ledger],
  },
  'on the phone, rekeyed to the phone on Zun': {
    zun:      [pin,    pin,      pin,    pin,     pin,      pin,      pin,    pin,       pin],
    algorand: [pin,    pin,      pin,    _,       pin,      pin,      pin,    _,         pin],
  },
  'on the phone, rekeyed to a Ledger on Zun': {
    zun:      [ledger, both,     ledger, ledger,  ledger,   ledger,   ledger, noChat,    ledger],
    algorand: [pin,    pin,      pin,    _,       pin,      pin,      pin,    _,         pin],
  },
  'on the phone, rekeyed to a signer on Zun': {
    zun:      [signer, noAssets, signer, signer,  signer,   noKeyreg, noCall, noChat,    signer],
    algorand: [pin,    pin,      pin,    _,       pin,      pin,      pin,    _,         pin],
  },
  // The wallet's records only contain rekeys on the Zun network, and not the following ones
  'watched, rekeyed to the phone on Algorand': {
    zun:      [notHere, noKey,   noKey,  noKey,   noKey,    noKey,    noKey,  noChat,    noKey],
    algorand: [pin,    pin,      pin,    _,       pin,      pin,      pin,    _,         pin],
  },
  'on a signer, rekeyed to a Ledger on Algorand': {
    zun:      [signer, noAssets, signer, signer,  signer,   noKeyreg, noCall, noChat,    signer],
    algorand: [ledger, both,     ledger, _,       ledger,   ledger,   ledger, _,         ledger],
  },
  'on the phone, rekeyed to a signer on Algorand': {
    zun:      [pin,    pin,      pin,    pin,     pin,      pin,      pin,    pin,       pin],
    algorand: [signer, noAssets, signer, _,       signer,   noKeyreg, noCall, _,         signer],
  },
};

/**
 * One row for each kind and network: 11 kinds on 2 networks make 22. The casts are needed because
 * `Object.entries` turns the keys into plain strings.
 */
const rows = Object.entries(table).flatMap(([kind, networks]) =>
  Object.entries(networks).map(
    ([network, cells]) => [kind as Kind, network as NetworkKey, cells] as const,
  ),
);

let devnet: Devnet;
let signerPhone: SignerPhone;
let stopServices: () => Promise<void>;
/**
 * Only the type is known up here. The modules themselves are there once `beforeAll` has run, so
 * `app` may be used inside hooks and tests, but not while the tests are being declared.
 */
let app: Awaited<ReturnType<typeof loadApp>>;

/** Imported late, because the configuration reads the devnet's address when it is loaded. */
const loadApp = async () => ({
  ...(await import('./accounts')),
  ...(await import('./actions')),
  ...(await import('./screens')),
  ...(await import('./user')),
});

// The order matters: the devnet's address must be in the global variable before `loadApp` imports
// the modules that read it. For the same reason the imports at the top take only types from the
// app's helpers.
beforeAll(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  devnet = await startDevnet();
  globalThis.ZUN_DEVNET = devnet.url;
  signerPhone = await startSignerPhone();
  app = await loadApp();
  await app.setUpWallet();
  stopServices = await app.startServices();
});

// The services stop first, while the devnet that they use is still running.
afterAll(async () => {
  await stopServices();
  await devnet.close();
});

// Each row has its own account, which its last test rekeys to another one
describe.each(rows)('%s, on %s', (kind, network, cells) => {
  // Leaves out the empty cells and keeps the order of the columns. A row on Zun yields 9 tests and
  // one on Algorand 7, without claim and message. The pair is wrapped twice because `flatMap`
  // removes one level.
  const row = columns.flatMap((action, i) => (cells[i] ? [[action, cells[i]] as const] : []));

  let account: AccountRecord;

  beforeAll(async () => {
    // The name contains kind and network, and people's keys depend on their names, so no two rows
    // share an address.
    account = await app.addAccount(kind, `${kind} ${network}`, devnet, signerPhone);
  });
  // Also runs after a failed test, so that an open session doesn't reach the next one.
  afterEach(() => app.disconnectDApp());
  // Spares the auth account, to which the next row rekeys too.
  afterAll(() => app.removeAccounts());

  test.each(row)('%s', async (action, cell) => {
    const { chains, ledger: device } = devnet.world;
    const chain = chains[network];
    const scenario = await app.actions[action]({ account, chain, devnet });
    // Counts on both networks what the account itself has sent. Payments by helpers, such as the
    // dApp's seller, are not included.
    const sent = () =>
      Object.values(chains).map(
        ({ history }) =>
          history.all.filter(({ txn }) => txn.sender.toString() === account.address).length,
      );
    // Taken after the scenario's preparation, so that only the steps can change the numbers.
    const before = sent();
    // Otherwise a result left by the preparation or an earlier test would pass for success.
    expect(scenario.isDone()).toBe(false);

    const isRefused = cell instanceof RegExp;
    const refusal = isRefused ? cell : undefined;
    const authorisedBy = await app.runSteps(scenario.steps, { device, signerPhone }, refusal);

    // Compared as one object, so that a failure shows both what was asked and whether the action
    // took effect. A refusal must come before any request to confirm.
    expect({ asked: authorisedBy, isDone: scenario.isDone() }).toEqual({
      asked: isRefused ? [] : cell,
      isDone: !isRefused,
    });
    // Keys and values of an object have the same order, so the indexes match. If the counts go
    // from [4, 2] to [5, 2], only the first network is listed. How many transactions were added
    // doesn't matter, as a swap may need several.
    const changed = Object.keys(chains).filter((_key, i) => sent()[i] !== before[i]);
    expect(changed).toEqual(isRefused ? [] : [network]);
  });
});
