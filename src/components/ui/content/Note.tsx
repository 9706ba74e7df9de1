import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/ui/Icon';
import { LiveText } from './LiveText';
import { withAlpha, withFullColor } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface NoteProps {
  icon: IconName;
  color: 'primary' | 'warning' | 'error';
  /** Makes screen readers say the note when it appears or changes. */
  isLive?: boolean;
  children: string;
}

/** A hint, warning or error, with a coloured bar on its left. */
export function Note({ icon, color: name, isLive, children }: NoteProps) {
  const styles = useThemedStyles(createStyles);
  const color = useThemeColors()[name];
  const isHint = name === 'primary';
  const strong = isHint ? color : withFullColor(color);
  const NoteText = isLive ? LiveText : Text;
  return (
    <View
      style={[
        styles.note,
        !isHint && styles.warning,
        { borderColor: strong, backgroundColor: withAlpha(strong, isHint ? 0.1 : 0.25) },
      ]}
    >
      <Icon name={icon} size={20} color={color} />
      <NoteText maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
        {children}
      </NoteText>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    note: {
      flexDirection: 'row',
      gap: spacing.sm,
      padding: spacing.md,
      borderRadius: borderRadius.sm,
      borderLeftWidth: 4,
    },
    warning: { borderWidth: 1, borderLeftWidth: 4 },
    // Without `minWidth`, browsers don't break a long word, such as an address
    text: { ...typography.bodySmall, flex: 1, minWidth: 0, color: colors.text },
  });
