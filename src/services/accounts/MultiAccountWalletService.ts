import { isValidAddress } from '@/utils/codecs/address';
import * as list from './accountList';
import * as keys from './record/keyConversions';
import { importLedgerAccount } from './ledger/ledgerAccounts';
import { getAccount, updateLedgerAccountDevice } from './ledger/ledgerAssociation';
import { detectLedgerAccounts } from './ledger/ledgerScan';
import { detectRekeyedAccount, importAuthAccount } from './kinds/rekeyedAccounts';
import {
  addRemoteSignerAccount,
  convertStandardToRemoteSigner,
} from './kinds/remoteSignerAccounts';
import { createStandardAccount, importStandardAccount } from './kinds/standardAccounts';
import { AccountType } from '@/services/model/types';
import { countAccounts } from './record/walletAccounts';
import { readWallet } from './record/walletRecord';
import { getDefaultWalletSettings } from './record/walletSettings';
import { addWatchAccount } from './kinds/watchAccounts';

/**
 * The accounts of the wallet.
 *
 * Nothing is cached in memory. Changes run one after another, each on the stored record. Reading returns null if there
 * is no wallet, and rejects if the wallet can't be read.
 */
export class MultiAccountWalletService {
  static getCurrentWallet = readWallet;
  static getAllAccounts = list.getAllAccounts;
  static getAccount = getAccount;
  static findAccountByAddress = list.findAccountByAddress;
  static getAccountCount = async () => countAccounts(await readWallet());
  static getWatchAccountCount = async () => countAccounts(await readWallet(), AccountType.WATCH);
  static getRemoteSignerAccountCount = async () =>
    countAccounts(await readWallet(), AccountType.REMOTE_SIGNER);

  static updateAccountMetadata = list.updateAccountMetadata;
  static updateAccountLabel = list.updateAccountLabel;
  static setActiveAccount = list.setActiveAccount;
  static updateSettings = list.updateSettings;
  static deleteAccount = list.deleteAccount;
  static storeWallet = list.storeWallet;
  static clearAllWallets = list.clearAllWallets;
  static getDefaultWalletSettings = getDefaultWalletSettings;

  static createStandardAccount = createStandardAccount;
  static importStandardAccount = importStandardAccount;
  static addWatchAccount = addWatchAccount;
  static importAuthAccount = importAuthAccount;
  static detectRekeyedAccount = detectRekeyedAccount;
  static detectLedgerAccounts = detectLedgerAccounts;
  static importLedgerAccount = importLedgerAccount;
  static updateLedgerAccountDevice = updateLedgerAccountDevice;
  static addRemoteSignerAccount = addRemoteSignerAccount;
  static convertStandardToRemoteSigner = convertStandardToRemoteSigner;

  static generateWallet = keys.generateWallet;
  static importFromMnemonic = keys.importFromMnemonic;
  static importFromPrivateKey = keys.importFromPrivateKey;
  static cleanMnemonic = keys.cleanMnemonic;
  static validateMnemonic = keys.validateMnemonic;
  static validateAddress = isValidAddress;
}
