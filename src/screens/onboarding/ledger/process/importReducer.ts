import type { DetectedLedgerAccount } from '@/services/model/types';

export interface ImportState {
  /** The result of the last successful scan, sorted by derivation index. */
  accounts: readonly DetectedLedgerAccount[];
  /** Derivation indexes of the accounts to import. */
  selectedIndexes: ReadonlySet<number>;
  previewAccount?: DetectedLedgerAccount;
  isScanning: boolean;
  /** Whether the last scan has succeeded, even if it found nothing. */
  hasScanned: boolean;
  isImporting: boolean;
  isVerifying: boolean;
  /** The range of derivation indexes to scan. */
  startIndex: number;
  count: number;
  statusMessage: string;
}

export const initialImportState: ImportState = {
  accounts: [],
  selectedIndexes: new Set(),
  isScanning: false,
  hasScanned: false,
  isImporting: false,
  isVerifying: false,
  startIndex: 0,
  count: 5,
  statusMessage: '',
};

export type ImportAction =
  | ({ type: 'setAccounts' } & Pick<ImportState, 'accounts' | 'selectedIndexes' | 'previewAccount'>)
  | { type: 'toggleIndex' | 'setPreview'; account: DetectedLedgerAccount }
  | { type: 'setStatus'; message: string }
  | { type: 'setScanning' | 'setImporting' | 'setVerifying'; value: boolean }
  | { type: 'setStartIndex' | 'setCount'; value: number };

export function importReducer(state: ImportState, action: ImportAction): ImportState {
  switch (action.type) {
    case 'setAccounts': {
      const { accounts, selectedIndexes, previewAccount } = action;
      return {
        ...state,
        accounts,
        selectedIndexes: new Set(selectedIndexes),
        previewAccount,
        hasScanned: true,
      };
    }
    case 'toggleIndex': {
      const selectedIndexes = new Set(state.selectedIndexes);
      const { derivationIndex } = action.account;
      if (!selectedIndexes.delete(derivationIndex)) selectedIndexes.add(derivationIndex);
      return { ...state, selectedIndexes, previewAccount: action.account };
    }
    case 'setPreview':
      return { ...state, previewAccount: action.account };
    case 'setStatus':
      return { ...state, statusMessage: action.message };
    case 'setScanning':
      return { ...state, isScanning: action.value, hasScanned: state.hasScanned && !action.value };
    case 'setImporting':
      return { ...state, isImporting: action.value };
    case 'setVerifying':
      return { ...state, isVerifying: action.value };
    case 'setStartIndex':
      return { ...state, startIndex: Math.max(0, action.value) };
    case 'setCount':
      return { ...state, count: Math.max(1, action.value) };
    default:
      return state;
  }
}

/** Shows new accounts, with the first one selected that isn't in the wallet yet. */
export function listAccounts(accounts: readonly DetectedLedgerAccount[]): ImportAction {
  const firstNew = accounts.find(({ existsInWallet }) => !existsInWallet);
  return {
    type: 'setAccounts',
    accounts,
    selectedIndexes: new Set(firstNew && [firstNew.derivationIndex]),
    previewAccount: firstNew ?? accounts[0],
  };
}
