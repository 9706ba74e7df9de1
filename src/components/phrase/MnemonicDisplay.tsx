import { Pressable, StyleSheet, Text, View } from 'react-native';
import { withAlpha } from '@/theme/colorMath';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { useLiveRegion } from '@/components/hooks/useLiveRegion';
import { Icon } from '@/components/ui/Icon';

export interface MnemonicDisplayProps {
  mnemonic: string;
  /** "compact" has two columns, with numbers beside the words. "grid" has up to four, with numbers above the words. */
  layout?: 'compact' | 'grid';
  isBlurred?: boolean;
  showRevealButton?: boolean;
  onToggleReveal?: () => void;
  showCopyButton?: boolean;
  onCopy?: () => void;
  hasCopied?: boolean;
}

/** The widths of a word with eight letters and of the panel's padding determine the number of columns. */
const MAX_WORD_WIDTH = 75;
const PANEL_PADDING = 50;

/** The words of a recovery phrase, numbered. */
export function MnemonicDisplay({
  mnemonic,
  layout = 'compact',
  isBlurred = false,
  showRevealButton = false,
  onToggleReveal,
  showCopyButton = false,
  onCopy,
  hasCopied = false,
}: MnemonicDisplayProps) {
  const styles = useThemedStyles(createStyles);
  const columns = Math.max(
    1,
    Math.min(4, Math.floor(useScaledWidth(PANEL_PADDING) / MAX_WORD_WIDTH)),
  );
  const width = `${100 / columns}%` as const;
  const cell = layout === 'grid' ? [styles.gridCell, { width }] : styles.compactCell;
  // Hidden words are replaced, as an overlay alone could be seen through on a photograph
  const words = mnemonic.split(' ').map((word) => (isBlurred ? '•••••' : word));

  return (
    <View style={styles.whole}>
      {showRevealButton && <RevealHeader isHidden={isBlurred} onToggle={onToggleReveal} />}
      <View style={styles.panel}>
        <View
          aria-hidden={isBlurred}
          importantForAccessibility={isBlurred ? 'no-hide-descendants' : 'auto'}
          style={[styles.words, isBlurred && styles.faded]}
        >
          {words.map((word, i) => (
            <View
              key={i}
              accessible
              accessibilityLabel={`${i + 1}: ${word}`}
              style={[styles.cell, cell]}
            >
              <Text style={layout === 'grid' ? styles.numberAbove : styles.numberBeside}>
                {i + 1}
              </Text>
              <Text
                numberOfLines={1}
                adjustsFontSizeToFit
                style={layout === 'grid' ? styles.gridWord : styles.compactWord}
              >
                {word}
              </Text>
            </View>
          ))}
        </View>
        {isBlurred && <HiddenNotice canReveal={showRevealButton} />}
      </View>
      {showCopyButton && !isBlurred && <CopyButton hasCopied={hasCopied} onPress={onCopy} />}
    </View>
  );
}

function RevealHeader({ isHidden, onToggle }: { isHidden: boolean; onToggle?: () => void }) {
  const styles = useThemedStyles(createStyles);
  const { colors } = useTheme().theme;
  return (
    <View style={styles.revealHeader}>
      <Text accessibilityRole="header" maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.title}>
        Your 25-Word Recovery Phrase
      </Text>
      <Pressable
        accessibilityRole="button"
        onPress={onToggle}
        style={({ pressed }) => [styles.toggle, pressed && styles.pressed]}
      >
        <Icon name={isHidden ? 'eye-off' : 'eye'} size={18} color={colors.primary} />
        <Text style={styles.toggleText}>{isHidden ? 'Reveal' : 'Hide'}</Text>
      </Pressable>
    </View>
  );
}

function HiddenNotice({ canReveal }: { canReveal: boolean }) {
  const styles = useThemedStyles(createStyles);
  const { colors } = useTheme().theme;
  return (
    <View style={styles.veil}>
      <Icon name="eye-off" size={48} color={colors.textSecondary} />
      <Text style={styles.veilText}>
        {canReveal
          ? 'Tap "Reveal" to show your recovery phrase'
          : 'Recovery phrase hidden for security'}
      </Text>
    </View>
  );
}

function CopyButton({ hasCopied, onPress }: { hasCopied: boolean; onPress?: () => void }) {
  const styles = useThemedStyles(createStyles);
  const { colors } = useTheme().theme;
  const color = hasCopied ? colors.success : colors.primary;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.copy,
        { borderColor: color, backgroundColor: withAlpha(color, 0.1) },
        pressed && styles.pressed,
      ]}
    >
      <Icon name={hasCopied ? 'checkmark' : 'copy'} size={20} color={color} />
      <Text
        {...useLiveRegion(hasCopied ? 'Copied!' : undefined)}
        style={[styles.copyText, { color }]}
      >
        {hasCopied ? 'Copied!' : 'Copy to Clipboard'}
      </Text>
    </Pressable>
  );
}

const createStyles = ({ mode, colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    whole: { gap: spacing.md },
    revealHeader: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    title: { ...typography.body, fontWeight: '600', flex: 1, color: colors.text },
    toggle: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      minHeight: 44,
      paddingHorizontal: spacing.sm,
    },
    toggleText: { ...typography.bodySmall, fontWeight: '600', color: colors.primary },
    pressed: { opacity: 0.6 },
    panel: {
      overflow: 'hidden',
      padding: spacing.sm,
      borderRadius: borderRadius.lg,
      borderWidth: 1,
      borderColor: colors.border,
      backgroundColor: colors.card,
    },
    words: { flexDirection: 'row', flexWrap: 'wrap' },
    faded: { opacity: 0.3 },
    cell: { paddingVertical: spacing.sm, paddingHorizontal: 2 },
    compactCell: { width: '50%', flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    gridCell: { alignItems: 'center' },
    numberBeside: {
      ...typography.caption,
      width: 24,
      textAlign: 'right',
      color: colors.textMuted,
    },
    numberAbove: { ...typography.caption, color: colors.textMuted },
    compactWord: { ...typography.body, fontWeight: '600', flexShrink: 1, color: colors.text },
    gridWord: {
      ...typography.mono,
      letterSpacing: 0,
      fontFamily: monospace,
      textAlign: 'center',
      color: colors.text,
    },
    veil: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.md,
      padding: spacing.lg,
      backgroundColor: mode === 'dark' ? 'rgba(44, 44, 46, 0.95)' : 'rgba(255, 255, 255, 0.9)',
    },
    veilText: { ...typography.body, textAlign: 'center', color: colors.textSecondary },
    copy: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      minHeight: 48,
      borderRadius: borderRadius.lg,
      borderWidth: 1,
    },
    copyText: { ...typography.body, fontWeight: '600' },
  });
