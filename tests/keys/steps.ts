/*
 * Offers the random actions of the key tests, each with what it may do to the keys on this phone.
 * `chooseStep` builds the steps that the present state allows and returns one, whose effects wait
 * until `run` is called. Steps use the app's services for what happens on the phone, and change
 * `Surroundings` for the chain, the signer phone and the backup, so later steps depend on earlier
 * ones.
 */
import { person } from '~/devnet/people';
import type { randomFrom } from '~/tests/support/randomFrom';
import { AccountQRParser } from '../../src/services/accountImport/AccountQRParser';
import { importScannedAccounts } from '../../src/services/accountImport/importScanned';
import { isImportable, readKnownAccounts } from '../../src/services/accountImport/scannedAccounts';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { RekeyManager } from '../../src/services/accounts/rekeyManager';
import { collectAccounts } from '../../src/services/backup/collect/collectAccounts';
import {
  performFullRestore,
  withCheckedBackup,
} from '../../src/services/backup/restore/fullRestore';
import { AVAILABLE_NETWORKS, type NetworkId } from '../../src/services/network/networks';

export const PIN = '314159';
/** People whose phrases the user has, and accounts of the Ledger. */
const people = ['ann', 'ben', 'cem', 'dot'].map(person);
const ledgerAccounts = ['ledger 0', 'ledger 1'].map((name) => person(name).address);
/**
 * Possible targets of a rekeying. No step brings the key of the last one to the phone.
 */
const allAddresses = [
  ...people.map(({ address }) => address),
  ...ledgerAccounts,
  person('a stranger').address,
];

/** What is outside the phone. */
export interface Surroundings {
  currentNetwork: NetworkId;
  /** The auth addresses of rekeyed accounts. */
  rekeys: Record<NetworkId, Partial<Record<string, string>>>;
  /**
   * Addresses are added when accounts are moved and stay when these are deleted from the wallet,
   * so they can still be paired later.
   */
  keysOnSigner: Set<string>;
  /**
   * Entries without a `mnemonic` bring no key back, so the restore step leaves them out of `adds`.
   */
  backup: { address: string; mnemonic?: string }[];
}

export interface Step {
  name: string;
  run: () => Promise<unknown>;
  /** Accounts whose keys are deleted from this phone, as the user was told. */
  deletes?: string[];
  /** Accounts whose keys the user puts on this phone. */
  adds?: string[];
  /** Whether the app tells the user if such a key was moved to a signer phone before. */
  warns?: boolean;
  /** Afterwards, the records describe the current network. */
  updatesRecords?: boolean;
}

/** Like the app after it has loaded all balances. */
async function updateRecords({ rekeys, currentNetwork }: Surroundings): Promise<void> {
  for (const { id, address } of await Accounts.getAllAccounts()) {
    // A missing entry and an `undefined` one both mean that the account isn't rekeyed.
    const authAddress = rekeys[currentNetwork][address];
    const info = { isRekeyed: authAddress !== undefined, authAddress };
    await Accounts.updateAccountMetadata(id, (account, wallet) =>
      RekeyManager.getInstance().updateAccountWithRekeyInfo(account, info, wallet),
    );
  }
}

/**
 * `adds` and `deletes` are computed from the state at this moment, so the step has to run before
 * anything else changes the accounts or the backup.
 */
export async function chooseStep(
  around: Surroundings,
  { oneOf, upTo }: ReturnType<typeof randomFrom>,
): Promise<Step> {
  const accounts = await Accounts.getAllAccounts();
  // Drawn even if the chosen step doesn't use it. Adding or removing a draw or a step gives the
  // seeds other sequences, so a noted seed no longer repeats its failure.
  const { name, mnemonic, address, secretKey } = oneOf(people);
  const privateKey = Buffer.from(secretKey).toString('hex');
  // Must be 0 or 1, as it is also the index into `ledgerAccounts`.
  const derivationIndex = upTo(2);
  const ledgerAddress = ledgerAccounts[derivationIndex]!;
  const rekeyedToLedger = people.find(
    (one) => around.rekeys[around.currentNetwork][one.address] === ledgerAddress,
  );

  const steps: Step[] = [
    {
      name: `type the phrase of ${name}`,
      run: () => Accounts.importStandardAccount({ mnemonic }),
      adds: [address],
      warns: true,
    },
    {
      name: `scan the key of ${name}`,
      // Unlike typing the phrase, this has no `warns`, so the test fails if it brings back a key
      // that was moved to the signer phone. That is why the known accounts are read first and the
      // scanned ones filtered.
      async run() {
        const known = await readKnownAccounts();
        const scanned = AccountQRParser.parseQRContent(privateKey, known).accounts;
        await importScannedAccounts(scanned.filter(isImportable));
      },
      adds: [address],
    },
    { name: `watch ${name}`, run: () => Accounts.addWatchAccount({ address }) },
    {
      name: `rekey ${name} on one network`,
      // Rekeying an account to itself takes the rekeying back, hence `undefined`. The records
      // aren't updated here and may be out of date until balances are loaded or the network is
      // switched.
      async run() {
        const authAddress = oneOf(allAddresses);
        around.rekeys[oneOf(AVAILABLE_NETWORKS)][address] =
          authAddress === address ? undefined : authAddress;
      },
    },
    { name: 'load balances', run: () => updateRecords(around), updatesRecords: true },
    {
      name: 'switch the network',
      // The network must change first, as `updateRecords` reads the rekeyings of the current one.
      run() {
        around.currentNetwork = AVAILABLE_NETWORKS.find((id) => id !== around.currentNetwork)!;
        return updateRecords(around);
      },
      updatesRecords: true,
    },
    {
      name: `import account ${derivationIndex} of the Ledger`,
      run: () =>
        Accounts.importLedgerAccount(
          { deviceId: 'ledger', derivationIndex },
          { address: ledgerAddress, publicKey: '', derivationPath: '', derivationIndex },
        ),
    },
    {
      name: 'back up',
      // The round trip through JSON makes a copy that shares no objects with the collected
      // accounts and drops undefined properties.
      async run() {
        around.backup = JSON.parse(JSON.stringify(await collectAccounts(PIN)));
      },
    },
    {
      name: 'restore',
      // Accounts that aren't in the backup may lose their keys: with A and B in the wallet and A
      // in the backup, `deletes` is B. Before the first backup the list is empty, so `deletes`
      // names the whole wallet.
      run: () => withCheckedBackup({ version: 1, accounts: around.backup }, performFullRestore),
      adds: around.backup.filter(({ mnemonic: phrase }) => phrase).map((entry) => entry.address),
      deletes: accounts
        .map((account) => account.address)
        .filter((known) => !around.backup.some((entry) => entry.address === known)),
      warns: true,
    },
  ];
  if (rekeyedToLedger)
    steps.push({
      name: `discover ${rekeyedToLedger.name}`,
      run: () =>
        Accounts.importAuthAccount({
          authAccount: {
            address: rekeyedToLedger.address,
            authAddress: ledgerAddress,
            networkName: 'Zun',
          },
        }),
    });
  if (around.keysOnSigner.size > 0)
    steps.push({
      name: 'pair the signer phone',
      run: () =>
        Accounts.addRemoteSignerAccount({
          address: oneOf([...around.keysOnSigner]),
          publicKey: '',
          signerDeviceId: 'signer',
          signerDeviceName: 'Old phone',
        }),
    });
  if (accounts.length > 0) {
    const account = oneOf(accounts);
    const label = `${account.label} (${account.address.slice(0, 6)})`;
    steps.push(
      {
        name: `delete ${label}`,
        run: () => Accounts.deleteAccount(account.id),
        deletes: [account.address],
      },
      {
        name: `move ${label} to the signer phone`,
        // The signer phone gets the key after the conversion has succeeded, so an interrupted move
        // doesn't make the account available for pairing.
        async run() {
          await Accounts.convertStandardToRemoteSigner(account.id, 'signer');
          around.keysOnSigner.add(account.address);
        },
        deletes: [account.address],
      },
    );
  }
  return oneOf(steps);
}
