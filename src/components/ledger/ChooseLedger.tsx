import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { ledgerLinks } from '@/platform/ledger/ledgerTransports';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { errorMessage } from '@/utils/errors/errorMessage';
import { GlassButton } from '@/components/ui/buttons/GlassButton';

const links = [
  { label: 'Choose by USB', link: ledgerLinks.usb },
  { label: 'Choose by Bluetooth', link: ledgerLinks.ble },
];

/** A browser shows a page no Ledger before its user has chosen one. On phones this draws nothing. */
export function ChooseLedger() {
  const styles = useThemedStyles(createStyles);
  const [failure, setFailure] = useState('');
  const choices = links.filter(({ link }) => link?.choose);
  if (choices.length === 0) return null;
  return (
    <View>
      <View style={styles.row}>
        {choices.map(({ label, link }) => (
          <GlassButton
            key={label}
            size="sm"
            variant="secondary"
            label={label}
            onPress={() => {
              setFailure('');
              link!.choose!().catch((error) => setFailure(errorMessage(error)));
            }}
          />
        ))}
      </View>
      {failure !== '' && <Text style={styles.failure}>{failure}</Text>}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: spacing.sm },
    failure: {
      ...typography.caption,
      marginTop: spacing.sm,
      textAlign: 'center',
      color: colors.error,
    },
  });
