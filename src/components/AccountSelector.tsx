export interface AccountSelectorProps {
  onPress?: () => void;
  showBalance?: boolean;
  /** Shown in place of the active account's balance; numbers are base units. */
  balance?: number | bigint | string;
  /** The smaller form of the header, without a balance. */
  compact?: boolean;
}

export function AccountSelector(_props: AccountSelectorProps) {
  return null;
}
