export interface AccountListModalProps {
  isVisible: boolean;
  /** The sheet closed, or wants to. */
  onClose: () => void;
  onAddAccount?: () => void;
  /** Rows show an edit button when given. */
  onEditAccount?: (accountId: string) => void;
  /** An account was chosen and is now the active one. */
  onAccountSelect?: (accountId: string) => void;
  /** Only accounts whose key the wallet holds or reaches through a Ledger. */
  filterSignable?: boolean;
  hideBalances?: boolean;
}

export function AccountListModal(_props: AccountListModalProps) {
  return null;
}
