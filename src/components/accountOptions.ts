/*
 * Holds the texts and icons of the ways to an account and joins them with the actions a screen
 * supplies. The id links the two: it is the key of an action and the mark of its entry in `texts`.
 */
import type { IconName } from './Icon';

/**
 * A new id also needs an entry in `texts`. The compiler doesn't check this, and without the entry
 * its action would be silently ignored.
 */
export type AccountOptionId = 'create' | 'import' | 'ledger' | 'importQR' | 'watch';

/** What each way to an account does. A way without an action isn't offered. */
export type AccountOptionActions = Partial<Record<AccountOptionId, () => void>>;

export interface AccountOption {
  id: AccountOptionId;
  title: string;
  subtitle: string;
  icon: IconName;
  onPress: () => void;
}

const texts: Omit<AccountOption, 'onPress'>[] = [
  {
    id: 'create',
    title: 'Create New Account',
    subtitle: 'Generate a new account and backup its recovery phrase',
    icon: 'add-circle-outline',
  },
  {
    id: 'import',
    title: 'Import Account',
    subtitle: 'Import existing account with seed phrase',
    icon: 'download-outline',
  },
  {
    id: 'ledger',
    title: 'Connect Ledger',
    subtitle: 'Import accounts secured by a Ledger hardware wallet',
    icon: 'hardware-chip-outline',
  },
  {
    id: 'importQR',
    title: 'Import via QR Code',
    subtitle: 'Scan QR codes to import multiple accounts',
    icon: 'qr-code-outline',
  },
  {
    id: 'watch',
    title: 'Add Watch Account',
    subtitle: 'Monitor an account without private key access',
    icon: 'eye-outline',
  },
];

/** The offered ways to an account, always in the same order. */
export const accountOptions = (actions: AccountOptionActions): AccountOption[] =>
  texts.flatMap((option) => {
    const onPress = actions[option.id];
    // `flatMap` drops empty arrays, so actions for `watch` and `create` alone give two options,
    // `create` first.
    return onPress ? { ...option, onPress } : [];
  });
