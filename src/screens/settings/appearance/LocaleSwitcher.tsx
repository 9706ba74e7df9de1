import { OptionList, OptionRow } from '@/components/ui/rows/OptionRow';
import { PageSheet } from '@/components/ui/overlays/PageSheet';
import { findNumberLocale, numberLocales } from './numberLocales';

interface LocaleSwitcherProps {
  visible: boolean;
  onClose: () => void;
  currentLocale: string | null | undefined;
  /** Null selects the phone's own format. */
  onLocaleSelect: (locale: string | null) => void;
}

export function LocaleSwitcher({
  visible,
  onClose,
  currentLocale,
  onLocaleSelect,
}: LocaleSwitcherProps) {
  const selected = findNumberLocale(currentLocale);
  return (
    <PageSheet isVisible={visible} onClose={onClose} title="Number Format">
      <OptionList label="Number Format">
        {numberLocales.map((locale) => (
          <OptionRow
            key={locale.label}
            label={locale.label}
            detail={locale.example}
            icon={locale.value ? 'flag-outline' : 'phone-portrait-outline'}
            isSelected={locale === selected}
            disabled={locale === selected}
            onPress={() => onLocaleSelect(locale.value)}
          />
        ))}
      </OptionList>
    </PageSheet>
  );
}
