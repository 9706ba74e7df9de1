/*
 * Turns a set of optional callbacks into the list that `AccountOptionsSheet` shows. The wording
 * and icons are fixed in `texts`, while the callers decide through the callbacks which entries
 * appear. To hide an option, a caller passes `undefined` for its action.
 */
import type { IconName } from '@/components/ui/Icon';

/** What each option does. Options without an action are not offered. */
export interface AccountActions {
  onCreateAccount?: () => void;
  onImportAccount?: () => void;
  onImportLedgerAccount?: () => void;
  onImportQRAccount?: () => void;
  onAddWatchAccount?: () => void;
}

interface OptionText {
  title: string;
  subtitle: string;
  icon: IconName;
}

export interface AccountOption extends OptionText {
  onPress: () => void;
}

/**
 * The order of these keys is the order on screen, whatever the order in `actions`. The `Record`
 * type makes an entry compulsory for each action. Titles must differ, as the sheet uses them as
 * React keys.
 */
const texts: Record<keyof AccountActions, OptionText> = {
  onCreateAccount: {
    title: 'Create New Account',
    subtitle: 'Generate a new account and backup its recovery phrase',
    icon: 'add-circle-outline',
  },
  onImportAccount: {
    title: 'Import Account',
    subtitle: 'Import existing account with seed phrase',
    icon: 'download-outline',
  },
  onImportLedgerAccount: {
    title: 'Connect Ledger',
    subtitle: 'Import accounts secured by a Ledger hardware wallet',
    icon: 'hardware-chip-outline',
  },
  onImportQRAccount: {
    title: 'Import via QR Code',
    subtitle: 'Scan QR codes to import multiple accounts',
    icon: 'qr-code-outline',
  },
  onAddWatchAccount: {
    title: 'Add Watch Account',
    subtitle: 'Monitor an account without private key access',
    icon: 'eye-outline',
  },
};

/** The options that have an action, always in the same order. `subtitles` replaces the default ones. */
export const accountOptions = (
  actions: AccountActions,
  subtitles: Partial<Record<keyof AccountActions, string>> = {},
): AccountOption[] =>
  (Object.keys(texts) as (keyof AccountActions)[]).flatMap((name) => {
    const onPress = actions[name];
    // `flatMap` drops an empty array and keeps a single object as one entry, so this filters and
    // maps in one pass.
    if (!onPress) return [];
    const { subtitle, ...text } = texts[name];
    return { ...text, subtitle: subtitles[name] ?? subtitle, onPress };
  });
