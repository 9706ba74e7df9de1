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
import { SENDING_LOG_KEYS } from '../../src/services/transactions/check/sendingLog';
import { useWalletStore } from '../../src/stores/walletStore';
import type { SignerPhone } from './signerPhone';

export const PIN = '314159';
/** The account on the phone to which every other one is rekeyed in the end. */
export const HEIR = 'Heir';

type Place = keyof typeof add;

let ledgerAccounts = 0;

const add = {
  phone: (label: string) =>
    Accounts.importStandardAccount({ mnemonic: person(label).mnemonic, label }),
  ledger: () =>
    Accounts.importLedgerAccount({ deviceId: DEVNET_LEDGER, derivationIndex: ledgerAccounts++ }),
  async signer(label: string, signerPhone: SignerPhone) {
    const { address, publicKey } = await signerPhone.keep(person(label));
    const device = { signerDeviceId: 'signer', signerDeviceName: 'Old phone' };
    return Accounts.addRemoteSignerAccount({ address, publicKey, label, ...device });
  },
  nowhere: (label: string) => Accounts.addWatchAccount({ address: person(label).address, label }),
};

/** Where an account's own key is; then where the key is to which it is rekeyed, and on which network. */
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
} satisfies Record<string, [Place] | [Place, Place, NetworkKey]>;

export type Kind = keyof typeof kinds;

export async function setUpWallet(): Promise<void> {
  await AccountSecureStorage.storePin(PIN);
  await add.phone(HEIR);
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
  const [own, holder, network] = kinds[kind] as [Place, Place?, NetworkKey?];
  const { id, address } = await add[own](name, signerPhone);
  for (const chain of Object.values(chains)) fund(chain, address, 100_000_000n);
  if (holder && network) {
    const key = await add[holder](`Key of ${name}`, signerPhone);
    rekey(chains[network], address, key.address);
  }
  const wallet = useWalletStore.getState();
  await wallet.refresh();
  await wallet.setActiveAccount(id);
  await wallet.loadAccountBalance(id, true); // as the home screen does, from where the record learns of a rekey
  return (await Accounts.getAccount(id))!;
}

/** But for the heir. The hourly limit on payments starts anew, too. */
export async function emptyWallet(): Promise<void> {
  for (const key of SENDING_LOG_KEYS) await storage.removeItem(key);
  for (const { id, label } of await Accounts.getAllAccounts())
    if (label !== HEIR) await useWalletStore.getState().deleteAccount(id);
}
