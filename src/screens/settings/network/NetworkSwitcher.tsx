import { useEffect, useEffectEvent } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import { useRefresh } from '@/components/hooks/useRefresh';
import { Icon } from '@/components/ui/Icon';
import { OptionList, OptionRow } from '@/components/ui/rows/OptionRow';
import { PageSheet } from '@/components/ui/overlays/PageSheet';
import { showDialog } from '@/platform/dialogs/dialogs';
import {
  getNetworkConfig,
  type NetworkFeatures,
  type NetworkId,
} from '@/services/network/networks';
import {
  useAvailableNetworks,
  useCurrentNetwork,
  useIsNetworkSwitching,
  useNetworkStore,
} from '@/stores/networkStore';
import { useWalletStore } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { errorMessage } from '@/utils/errors/errorMessage';
import { HealthDot } from './HealthDot';

interface NetworkSwitcherProps {
  visible: boolean;
  onClose: () => void;
}

const tags: [feature: keyof NetworkFeatures, tag: string][] = [
  ['lodan', 'ARC-200'],
  ['ilumo', 'Names'],
  ['pricing', 'Pricing'],
];

/** Shows the status of all networks, and switches between them. */
export function NetworkSwitcher({ visible, onClose }: NetworkSwitcherProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const networks = useAvailableNetworks();
  const current = useCurrentNetwork();
  const isSwitching = useIsNetworkSwitching();
  const { isRefreshing, refresh } = useHealthCheck(visible);

  const select = (networkId: NetworkId) => {
    if (networkId === current || isSwitching) return;
    showDialog('Switch Network', `Switch to ${getNetworkConfig(networkId).name}?`, [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Switch', onPress: () => void switchTo(networkId, onClose) },
    ]);
  };

  return (
    <PageSheet
      isVisible={visible}
      onClose={onClose}
      title="Networks"
      action={
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Check again"
          accessibilityState={{ busy: isRefreshing, disabled: isRefreshing }}
          disabled={isRefreshing}
          hitSlop={6}
          onPress={refresh}
          style={styles.refresh}
        >
          {isRefreshing ? (
            <ActivityIndicator size="small" color={primary} />
          ) : (
            <Icon name="refresh" size={22} color={primary} />
          )}
        </Pressable>
      }
    >
      {isSwitching && (
        <View style={styles.switching}>
          <ActivityIndicator color={primary} />
          <LiveText style={styles.text}>Switching Network...</LiveText>
        </View>
      )}
      <OptionList label="Networks">
        {networks.map((networkId) => {
          const { name, currencyName, currency, color, features } = getNetworkConfig(networkId);
          return (
            <View key={networkId} style={styles.network}>
              <View style={styles.option}>
                <OptionRow
                  label={name}
                  detail={`${currencyName} (${currency})`}
                  icon="ellipse"
                  iconColor={color}
                  isSelected={networkId === current}
                  disabled={networkId === current || isSwitching}
                  onPress={() => select(networkId)}
                >
                  <Text style={styles.tags}>
                    {tags
                      .filter(([feature]) => features[feature])
                      .map(([, tag]) => tag)
                      .join(' • ')}
                  </Text>
                </OptionRow>
              </View>
              <HealthDot networkId={networkId} />
            </View>
          );
        })}
      </OptionList>
    </PageSheet>
  );
}

async function switchTo(networkId: NetworkId, onDone: () => void): Promise<void> {
  try {
    await useNetworkStore.getState().switchNetwork(networkId);
  } catch (error) {
    showDialog('Network Switch Failed', errorMessage(error, 'Failed to switch network'));
    return;
  }
  void useWalletStore.getState().refreshAllBalances();
  onDone();
}

/** Checks the status of all networks whenever the sheet opens. */
function useHealthCheck(isOpen: boolean) {
  const check = useRefresh(checkAll);
  const checkFirst = useEffectEvent(() => void check.refresh());
  useEffect(() => {
    if (isOpen) checkFirst();
  }, [isOpen]);
  return check;
}

async function checkAll(): Promise<void> {
  const { availableNetworks, refreshNetworkStatus } = useNetworkStore.getState();
  await Promise.all(availableNetworks.map((id) => refreshNetworkStatus(id)));
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    refresh: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
    switching: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
    },
    network: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    option: { flex: 1 },
    text: { ...typography.body, color: colors.textSecondary },
    tags: { ...typography.caption, color: colors.textMuted },
  });
