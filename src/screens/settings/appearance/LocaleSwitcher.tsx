import { OptionList, OptionRow } from '@/components/ui/rows/OptionRow';
import { PageSheet } from '@/components/ui/overlays/PageSheet';
import { chosenLocale, numberLocales } from './numberLocales';

interface LocaleSwitcherProps {
  visible: boolean;
  onClose: () => void;
  currentLocale: string | null | undefined;
  /** Null follows the phone. */
  onLocaleSelect: (locale: string | null) => void;
}

export function LocaleSwitcher({
  visible,
  onClose,
  currentLocale,
  onLocaleSelect,
}: LocaleSwitcherProps) {
  const chosen = chosenLocale(currentLocale);
  return (
    <PageSheet isVisible={visible} onClose={onClose} title="Number Format">
      <OptionList label="Number Format">
        {numberLocales.map((locale) => (
          <OptionRow
            key={locale.label}
            label={locale.label}
            detail={locale.example}
            icon={locale.value ? 'flag-outline' : 'phone-portrait-outline'}
            isSelected={locale === chosen}
            disabled={locale === chosen}
            onPress={() => onLocaleSelect(locale.value)}
          />
        ))}
      </OptionList>
    </PageSheet>
  );
}
