import { changeAccountState } from './accountState';
import type { GetWallet, PickerActions, SetWallet } from './types';

const noErrors = { balanceError: null, multiNetworkBalanceError: null };

export function pickerActions(set: SetWallet, get: GetWallet): PickerActions {
  return {
    showAccountSelector: () => set({ isAccountSelectorVisible: true }),
    hideAccountSelector: () => set({ isAccountSelectorVisible: false }),
    showAddAccountModal: (type) =>
      set({ isAddAccountModalVisible: true, selectedAccountType: type ?? null }),
    hideAddAccountModal: () => set({ isAddAccountModalVisible: false, selectedAccountType: null }),
    clearError: () => set({ lastError: null }),
    clearAccountError: (accountId) => {
      if (get().accountStates[accountId]) set(changeAccountState(accountId, noErrors));
    },
  };
}
