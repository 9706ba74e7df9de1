import { type NavigationProp, useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { UpdatingIndicator } from '@/components/ui/content/UpdatingIndicator';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import type { RouteParamList } from '@/navigation/routes';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { BalanceNotice } from '@/components/assets/BalanceNotice';
import type { LoadState } from '@/stores/wallet/types';
import { useAccountValue } from './useAccountValue';
import { ValueFigures, ValueSkeleton } from './ValueFigures';

interface ValueCardProps {
  accountId: string;
  loadState: LoadState;
  isUpdating: boolean;
  onRetry: () => void;
}

/** The value of the account on both networks together, and on each. */
export function ValueCard({ accountId, loadState, isUpdating, onRetry }: ValueCardProps) {
  const { value, isDeferred } = useAccountValue(accountId);
  if (isDeferred || (!value && loadState === 'running'))
    return <LoadingValueCard text="Loading balance..." />;
  return (
    <Frame isUpdating={isUpdating} isIncomplete={value?.isIncomplete}>
      {value && <ValueFigures {...value} />}
      <BalanceNotice accountId={accountId} loadState={loadState} onRetry={onRetry} />
    </Frame>
  );
}

export const LoadingValueCard = ({ text }: { text: string }) => (
  <Frame>
    <ValueSkeleton text={text} />
  </Frame>
);

interface FrameProps {
  isUpdating?: boolean;
  isIncomplete?: boolean;
  children: ReactNode;
}

function Frame({ isUpdating, isIncomplete, children }: FrameProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textMuted } = useThemeColors();
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  return (
    <GlassCard padding="lg">
      <View style={styles.heading}>
        <Text style={styles.label}>{isIncomplete ? 'Incomplete Value' : 'Account Value'}</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Account information"
          onPress={() => navigate('AccountInfo')}
          style={styles.info}
        >
          <Icon name="information-circle-outline" size={18} color={textMuted} />
        </Pressable>
        {isUpdating && <UpdatingIndicator />}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Scan QR code"
          onPress={() => navigate('QRScanner')}
          style={styles.scan}
        >
          <Icon name="qr-code-outline" size={24} color={primary} />
        </Pressable>
      </View>
      {children}
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    heading: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      minHeight: 20,
      zIndex: 1,
    },
    // The vertical margins leave the icons their height: on phones a row limits the whole button to its own
    info: { margin: -13, padding: 13 },
    scan: { marginLeft: 'auto', marginRight: -10, marginVertical: -13, padding: 10 },
    label: {
      ...typography.caption,
      flexShrink: 1,
      textTransform: 'uppercase',
      color: colors.textMuted,
    },
  });
