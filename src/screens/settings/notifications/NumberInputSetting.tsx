import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TextInput } from 'react-native';

import type { IconName } from '@/components/ui/Icon';
import { SettingWithControl } from '@/components/ui/rows/SettingsRow';
import { toLatinDigits } from '@/utils/numbers/latinDigits';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface NumberInputSettingProps {
  icon: IconName;
  label: string;
  description?: string;
  value: number;
  onValueChange: (value: number) => void;
  suffix?: string;
  disabled?: boolean;
}

/** The number must still be exact when it is multiplied by a million. */
const MAX_DIGITS = 9;

/** A field for a whole number. `onValueChange` is called when the user leaves the field. */
export function NumberInputSetting({
  value,
  onValueChange,
  suffix,
  ...setting
}: NumberInputSettingProps) {
  const styles = useThemedStyles(createStyles);
  const [typed, setTyped] = useState<string>();

  function commit() {
    setTyped(undefined);
    if (typed !== undefined && Number(typed) !== value) onValueChange(Number(typed));
  }

  // If the screen closes while the field has the focus, there is no blur event
  const latestCommit = useRef(commit);
  useEffect(() => {
    latestCommit.current = commit;
  });
  useEffect(() => () => latestCommit.current(), []);

  return (
    <SettingWithControl {...setting}>
      <TextInput
        accessibilityLabel={setting.label}
        accessibilityHint={setting.description}
        value={typed ?? String(value)}
        onChangeText={(text) =>
          setTyped(toLatinDigits(text).replace(/\D/g, '').slice(0, MAX_DIGITS))
        }
        onBlur={commit}
        editable={!setting.disabled}
        inputMode="numeric"
        returnKeyType="done"
        selectTextOnFocus
        style={styles.field}
      />
      {suffix && <Text style={styles.suffix}>{suffix}</Text>}
    </SettingWithControl>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    field: {
      width: 64,
      minHeight: 40,
      paddingHorizontal: spacing.sm,
      paddingVertical: 0,
      borderWidth: 1,
      borderRadius: borderRadius.sm,
      borderColor: colors.border,
      backgroundColor: colors.glassBackground,
      fontSize: typography.bodySmall.fontSize,
      textAlign: 'right',
      color: colors.text,
    },
    suffix: { ...typography.caption, color: colors.textMuted },
  });
