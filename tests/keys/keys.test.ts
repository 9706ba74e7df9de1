/*
 * Runs random sequences of wallet actions on the app's account and key services, with the network
 * and the Ledger connection mocked. `chooseStep` picks an action and `stores.interrupt` runs it,
 * sometimes with an interruption at a chosen write. Then `checkKeys` decrypts the remaining keys
 * and compares them with those from before the step, and `checkLabel` compares the app's labels
 * with the simulated chain. `stores` and `around` are made anew for each seed, while the steps
 * within a seed build on each other.
 */
import { crashingStores } from '~/tests/support/crashingStores';
import { randomFrom } from '~/tests/support/randomFrom';
import { getAccountTypeLabel } from '../../src/components/accounts/list/accountTypeLabel';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '../../src/services/keyStore/AccountSecureStorage';
import { ledgerTransportService } from '../../src/services/ledger/transport/transportService';
import { hasOwnKey, ownAccount } from '../../src/services/model/ownAccount';
import type { AccountRecord } from '../../src/services/model/types';
import {
  AVAILABLE_NETWORKS,
  type NetworkId,
  shortNetworkName,
} from '../../src/services/network/networks';
import { NetworkService } from '../../src/services/network/NetworkService';
import { findControl } from '../../src/services/secure/signers';
import { getSignableAccounts } from '../../src/services/walletconnect/signableAccounts';
import { chooseStep, PIN, type Step, type Surroundings } from './steps';

const STEPS = 40;
/** To repeat a failure or to try others: `SEED=4 npx jest …` */
const seeds = process.env.SEED
  ? [Number(process.env.SEED)]
  : Array.from({ length: 15 }, (_, i) => i + 1);

let stores: ReturnType<typeof crashingStores>;
let around: Surroundings;

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  // The mocks below read this object at each call, so a step changes what the app sees of the
  // chain by changing it.
  around = {
    currentNetwork: 'zun-mainnet',
    rekeys: { 'zun-mainnet': {}, 'algorand-mainnet': {} },
    keysOnSigner: new Set(),
    backup: [],
  };
  const ledger = {
    id: 'ledger',
    name: 'Nano',
    type: 'ble',
    connected: true,
    lastSeen: '',
  } as const;
  jest.spyOn(ledgerTransportService, 'getConnectedDevice').mockReturnValue(ledger);
  // The default is evaluated at each call, so `getInstance()` follows a switch of the network,
  // while an instance keeps the network it was made for.
  jest.spyOn(NetworkService, 'getInstance').mockImplementation(
    (id = around.currentNetwork) =>
      ({
        getCurrentNetworkId: () => id,
        getAccountRekeyInfo: async (address: string) => {
          const authAddress = around.rekeys[id][address];
          return { isRekeyed: authAddress !== undefined, authAddress };
        },
        getNodeAccount: async (address: string) => ({ authAddress: around.rekeys[id][address] }),
        getCoinAmount: async (address: string) => coinsOf(address, id),
      }) as NetworkService,
  );
  AccountSecureStorage.clearPrivateKeyCache();
  await AccountSecureStorage.storePin(PIN);
});
afterEach(() => jest.restoreAllMocks());

/** Every other account is used on both networks, and the rest only on the Zun network. */
const coinsOf = (address: string, id: NetworkId) =>
  id === 'zun-mainnet' || address.charCodeAt(0) % 2 === 0 ? 1n : 0n;

/** Decrypts all keys of the wallet, and returns their addresses. */
async function readKeys(accounts: AccountRecord[]): Promise<string[]> {
  const addresses: string[] = [];
  for (const { id } of accounts.filter(hasOwnKey)) {
    // The address is derived from the decrypted key, not copied from the record, so that
    // `checkKeys` notices a key stored under the wrong account.
    const key = Buffer.from(await AccountSecureStorage.getPrivateKey(id, PIN)).toString('hex');
    addresses.push(Accounts.importFromPrivateKey(key).address);
  }
  return addresses;
}

/**
 * `before` and `keysBefore` must be read before the step runs. Lost keys have to be in
 * `step.deletes` and new ones in `step.adds`, but these lists are what a step may do, not what it
 * must, so a step that was interrupted before it changed anything passes too.
 */
async function checkKeys(before: AccountRecord[], keysBefore: string[], step: Step) {
  const accounts = await Accounts.getAllAccounts();
  const keys = await readKeys(accounts);
  expect(keys).toEqual(accounts.filter(hasOwnKey).map(({ address }) => address));
  const lost = keysBefore.filter((address) => !keys.includes(address));
  expect(step.deletes ?? []).toEqual(expect.arrayContaining(lost));

  const added = keys.filter((address) => !keysBefore.includes(address));
  expect(step.adds ?? []).toEqual(expect.arrayContaining(added));
  // Finds accounts that were on a signer phone before the step and whose keys are on this phone
  // now. Without `warns`, there must be none.
  const wasMoved = ({ address, ...account }: AccountRecord) =>
    added.includes(address) &&
    ownAccount({ address, ...account } as AccountRecord).type === 'remote_signer';
  if (!step.warns) expect(before.filter(wasMoved)).toEqual([]);

  // Takes the account ids from the names of the stored secrets: `zun_account_secret_7` gives `7`,
  // and other names give an empty array, which `flatMap` drops.
  const stored = [...stores.secure.keys()].flatMap(
    (key) => key.match(/^zun_account_secret_(.*)/)?.[1] ?? [],
  );
  const needed = accounts.filter(hasOwnKey).map(({ id }) => id);
  // Without a wallet, they are deleted before the next one is stored
  if (accounts.length > 0) expect(stored.sort()).toEqual(needed.sort());
}

/** Compares what the app says about an account with where the keys are. */
async function checkLabel(account: AccountRecord, accounts: AccountRecord[]) {
  // Finds who signs for the account on a network: the auth address if it is rekeyed there, else
  // the account itself. `place` stays undefined if the wallet doesn't have that signer or merely
  // watches it.
  const signerOn = (id: (typeof AVAILABLE_NETWORKS)[number]) => {
    const authAddress = around.rekeys[id][account.address];
    const holder = accounts.find(({ address }) => address === (authAddress ?? account.address));
    const place = holder && ownAccount(holder).type;
    return { authAddress, place: place === 'watch' ? undefined : place };
  };
  const here = around.currentNetwork;
  const there = AVAILABLE_NETWORKS.find((id) => id !== here)!;
  const [signer, other] = [signerOn(here), signerOn(there)];
  // True if nobody in the wallet can sign on the other network although the account matters there:
  // it is rekeyed there, is more than watched, or has coins there.
  const isStrangers =
    !other.place &&
    (other.authAddress ||
      ownAccount(account).type !== 'watch' ||
      coinsOf(account.address, there) > 0n);

  // Later lines override earlier ones, so their order is the priority. An account rekeyed here to
  // a standard account of the wallet goes from "Watch Only" over "Rekeyed (No Key)" to "Rekeyed",
  // and on to "No Key on …" if `isStrangers` holds.
  let expected = other.place ? `Watch Only on ${shortNetworkName(here)}` : 'Watch Only';
  if (signer.authAddress) expected = 'Rekeyed (No Key)';
  if (signer.place === 'standard') expected = signer.authAddress ? 'Rekeyed' : '';
  if (signer.place === 'ledger') expected = 'Ledger';
  if (signer.place === 'remote_signer') expected = 'Airgap';
  if (signer.place && isStrangers) expected = `No Key on ${shortNetworkName(there)}`;
  expect(getAccountTypeLabel(account, accounts, await findControl(account))).toBe(expected);

  const shared = (await getSignableAccounts(accounts)).find((one) => one.account === account);
  expect(shared?.networks ?? []).toEqual(AVAILABLE_NETWORKS.filter((id) => signerOn(id).place));
}

test.each(seeds)(
  'whatever is done with keys, and wherever the app is killed, none is lost or comes back unasked, and labels are true (seed %i)',
  async (seed) => {
    const random = randomFrom(seed);
    const log: string[] = [];
    for (let i = 0; i < STEPS; i++) {
      const before = await Accounts.getAllAccounts();
      const keysBefore = await readKeys(before);
      const step = await chooseStep(around, random);
      const interruption = random.chance(0.5)
        ? { kind: random.oneOf(['stop', 'fail'] as const), write: 1 + random.upTo(8) }
        : undefined;
      // Logged before the run, so that the step that failed is the last one in the error's
      // message.
      log.push(`${step.name} ${JSON.stringify(interruption) ?? ''}`);
      const error = await stores.interrupt(step.run, interruption);
      // A killed app loses its memory. Without this, the checks could read a key from the cache
      // that is no longer stored.
      if (interruption?.kind === 'stop') AccountSecureStorage.clearPrivateKeyCache();
      try {
        await checkKeys(before, keysBefore, step);
        // Labels are checked just after steps that updated the records without an error, since
        // records may lag behind the chain otherwise.
        const accounts = await Accounts.getAllAccounts();
        if (step.updatesRecords && !error)
          for (const account of accounts) await checkLabel(account, accounts);
      } catch (cause) {
        throw new Error(`${(cause as Error).message}\n\n${log.join('\n')}`, { cause });
      }
    }
  },
);
