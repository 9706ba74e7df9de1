/*
 * Draws one connected dApp as a card with its identity, the expiry, the number of accounts, a few
 * of their addresses and its description. It keeps no state: the session and the progress of a
 * disconnection come from the parent, and a press only calls onDisconnect. The card and its Line
 * rows take their styles from the same createStyles, so both follow the theme.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { Quotation } from '@/components/ui/content/Quotation';
import { Icon, type IconName } from '@/components/ui/Icon';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { DAppIdentity } from '@/screens/walletconnect/DAppIdentity';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { addressOf } from '@/services/walletconnect/chains';
import { formatSessionExpiry } from '@/services/walletconnect/sessions';
import type { WalletConnectSessionRecord } from '@/services/walletconnect/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/**
 * Limits the address labels only. The line above them still gives the full number of accounts.
 */
const SHOWN_ACCOUNTS = 3;

interface SessionCardProps {
  session: WalletConnectSessionRecord;
  /**
   * While true, a spinner takes the place of the icon and the button is disabled, so a second
   * press cannot start another disconnection.
   */
  isDisconnecting: boolean;
  onDisconnect: () => void;
}

export function SessionCard({ session, isDisconnecting, onDisconnect }: SessionCardProps) {
  const styles = useThemedStyles(createStyles);
  const { error } = useThemeColors();
  const { peerMetadata: dApp, accounts, expiry } = session;
  // The session stores account ids, from which addressOf takes the address before it is shortened
  // for display. A session with fewer than three accounts simply gives fewer labels.
  const shown = accounts.slice(0, SHOWN_ACCOUNTS).map((id) => formatAddress(addressOf(id), 4, 4));
  // With five accounts, three addresses are followed by "+2 more". With exactly three, nothing is
  // added. Pushing is fine because map has made a new array, so the session's own list stays
  // unchanged.
  if (accounts.length > SHOWN_ACCOUNTS) shown.push(`+${accounts.length - SHOWN_ACCOUNTS} more`);
  // Built apart from the layout because DAppIdentity places it, through its right prop. The label
  // includes the dApp's name, so that screen readers can tell the buttons of several cards apart.
  const disconnect = (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Disconnect ${dApp.name}`}
      disabled={isDisconnecting}
      onPress={onDisconnect}
      style={styles.button}
    >
      {isDisconnecting ? (
        <ActivityIndicator color={error} />
      ) : (
        <Icon name="close-circle" size={26} color={error} />
      )}
    </Pressable>
  );
  // The expiry text is computed during rendering, so it only stays current if the parent renders
  // the card again from time to time. The labels can use their index as key, since they hold no
  // state.
  return (
    <GlassCard>
      <View style={styles.card}>
        <DAppIdentity dApp={dApp} right={disconnect} />
        <Line icon="time-outline" text={`Expires: ${formatSessionExpiry(expiry)}`} />
        <Line icon="wallet-outline" text={`Accounts: ${accounts.length}`} />
        <View style={styles.line}>
          {shown.map((text, i) => (
            <Text key={i} style={styles.account}>
              {text}
            </Text>
          ))}
        </View>
        {dApp.description !== '' && (
          <Quotation numberOfLines={2} style={styles.text}>
            {dApp.description}
          </Quotation>
        )}
      </View>
    </GlassCard>
  );
}

function Line({ icon, text }: { icon: IconName; text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.line}>
      <Icon name={icon} size={16} color={useThemeColors().textSecondary} />
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/**
 * The button has a fixed size of 44 by 44 around an icon of 26. This gives a larger area to touch,
 * and the header does not move when the spinner replaces the icon. Account labels wrap onto
 * further rows when they don't fit.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    card: { gap: spacing.sm },
    button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
    line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    account: {
      ...typography.caption,
      overflow: 'hidden',
      paddingHorizontal: spacing.sm,
      paddingVertical: spacing.xs,
      borderRadius: borderRadius.sm,
      color: colors.text,
      backgroundColor: colors.surfacePressed,
    },
  });
