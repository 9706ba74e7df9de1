import { fund, rekey } from '~/devnet/actions';
import type { Devnet } from '~/devnet/devnet';
import type { NetworkKey } from '~/devnet/networks';
import { person } from '~/devnet/people';
import { storage } from '../../src/platform/adapters';
import { DEVNET_LEDGER } from '../../src/platform/ledger/devnetLink';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '../../src/services/keyStore/AccountSecureStorage';
import { ledgerTransportService } from '../../src/services/ledger/transport/transportService';
import type { AccountRecord } from '../../src/services/model/types';
import { SENDING_LOG_KEYS } from '../../src/services/transactions/paymentLimits';
import { useWalletStore } from '../../src/stores/walletStore';
import type { SignerPhone } from './signerPhone';

export const PIN = '314159';
/** The account on the phone to which the last test of each row rekeys. */
export const AUTH_ACCOUNT = 'Heir';

type KeyLocation = keyof typeof add;

let ledgerAccounts = 0;

const add = {
  phone: (label: string) =>
    Accounts.importStandardAccount({ mnemonic: person(label).mnemonic, label }),
  ledger: () =>
    Accounts.importLedgerAccount({ deviceId: DEVNET_LEDGER, derivationIndex: ledgerAccounts++ }),
  async signer(label: string, signerPhone: SignerPhone) {
    const { address, publicKey } = await signerPhone.importAccount(person(label));
    const device = { signerDeviceId: 'signer', signerDeviceName: 'Old phone' };
    return Accounts.addRemoteSignerAccount({ address, publicKey, label, ...device });
  },
  nowhere: (label: string) => Accounts.addWatchAccount({ address: person(label).address, label }),
};

/** Where an account's key is and, if it is rekeyed, where the key of its signer is and on which network. */
const kinds = {
  'on the phone': ['phone'],
  'on a Ledger': ['ledger'],
  'on a signer': ['signer'],
  watched: ['nowhere'],
  'on a Ledger, rekeyed to the phone on Zun': ['ledger', 'phone', 'zun'],
  'on the phone, rekeyed to the phone on Zun': ['phone', 'phone', 'zun'],
  'on the phone, rekeyed to a Ledger on Zun': ['phone', 'ledger', 'zun'],
  'on the phone, rekeyed to a signer on Zun': ['phone', 'signer', 'zun'],
  'watched, rekeyed to the phone on Algorand': ['nowhere', 'phone', 'algorand'],
  'on a signer, rekeyed to a Ledger on Algorand': ['signer', 'ledger', 'algorand'],
  'on the phone, rekeyed to a signer on Algorand': ['phone', 'signer', 'algorand'],
} satisfies Record<string, [KeyLocation] | [KeyLocation, KeyLocation, NetworkKey]>;

export type Kind = keyof typeof kinds;

export async function setUpWallet(): Promise<void> {
  await AccountSecureStorage.storePin(PIN);
  await add.phone(AUTH_ACCOUNT);
  await ledgerTransportService.waitForDevice(DEVNET_LEDGER);
  await ledgerTransportService.connect(DEVNET_LEDGER);
  await useWalletStore.getState().initialize();
}

/** Adds a new account of the kind, with coins on both networks, and makes it the active one. */
export async function addAccount(
  kind: Kind,
  name: string,
  { world: { chains } }: Devnet,
  signerPhone: SignerPhone,
): Promise<AccountRecord> {
  const [own, holder, network] = kinds[kind] as [KeyLocation, KeyLocation?, NetworkKey?];
  const { id, address } = await add[own](name, signerPhone);
  for (const chain of Object.values(chains)) fund(chain, address, 100_000_000n);
  if (holder && network) {
    const key = await add[holder](`Key of ${name}`, signerPhone);
    rekey(chains[network], address, key.address);
  }
  const wallet = useWalletStore.getState();
  await wallet.refresh();
  await wallet.setActiveAccount(id);
  await wallet.loadAccountBalance(id, true); // updates the record with the rekey, as the home screen does
  return (await Accounts.getAccount(id))!;
}

/** Deletes all accounts except the auth account, and resets the hourly limit on payments. */
export async function removeAccounts(): Promise<void> {
  for (const key of SENDING_LOG_KEYS) await storage.removeItem(key);
  for (const { id, label } of await Accounts.getAllAccounts())
    if (label !== AUTH_ACCOUNT) await useWalletStore.getState().deleteAccount(id);
}
