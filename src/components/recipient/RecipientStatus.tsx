import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/ui/Icon';
import { LiveText } from '@/components/ui/content/LiveText';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { quoteText } from '@/utils/sanitizeText';
import type { Recipient } from './useRecipient';

interface RecipientStatusProps {
  recipient: Recipient;
  isSearching: boolean;
  /** While the user is typing, errors are not shown yet. */
  isEditing: boolean;
}

/** Shows the recipient that was found for the text, or an error. Always takes a line, so that the layout doesn't move. */
export function RecipientStatus({ recipient, isSearching, isEditing }: RecipientStatusProps) {
  const styles = useThemedStyles(createStyles);
  const { address, isResolving, error, canRetry, tryAgain } = recipient;
  const isWrong = error !== undefined && !isEditing;
  return (
    <View style={styles.line}>
      {isResolving && <Progress text="Resolving name..." />}
      {isSearching && !isResolving && !address && !isWrong && (
        <Progress text="Searching Ilumo..." />
      )}
      {address && <Identity recipient={recipient} address={address} />}
      {isWrong && <LiveText style={[styles.text, styles.error]}>{error}</LiveText>}
      {isWrong && canRetry && (
        <Pressable accessibilityRole="button" hitSlop={12} onPress={tryAgain}>
          <Text style={[styles.text, styles.link]}>Try again</Text>
        </Pressable>
      )}
    </View>
  );
}

function Progress({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <>
      <ActivityIndicator size="small" color={primary} />
      <LiveText style={styles.text}>{text}</LiveText>
    </>
  );
}

function Identity({ recipient, address }: { recipient: Recipient; address: string }) {
  const styles = useThemedStyles(createStyles);
  const { success, textSecondary } = useThemeColors();
  const { name, label, unverifiedName } = recipient;
  const called = name ? `Resolved: ${name}` : label || quoteText(unverifiedName);
  const short = formatAddress(address);
  return (
    <>
      {unverifiedName ? (
        <Icon name="pricetag-outline" size={16} color={textSecondary} />
      ) : (
        <Icon name="checkmark-circle" size={16} color={success} />
      )}
      {/* Never truncated, as the address is at the end */}
      <LiveText style={[styles.text, !called && styles.address]}>
        {called ? `${called} → ${short}` : short}
      </LiveText>
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      minHeight: typography.bodySmall.lineHeight,
    },
    text: { ...typography.bodySmall, flexShrink: 1, color: colors.textSecondary },
    address: { fontFamily: monospace },
    error: { color: colors.error },
    link: { fontWeight: '600', color: colors.primary },
  });
