import {
  type NavigationProp,
  type RouteProp,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useEffect } from 'react';
import { ActivityIndicator } from 'react-native';

import { useVisibility } from '@/components/hooks/useVisibility';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { RouteParamList } from '@/navigation/routes';
import { useTheme } from '@/theme/useTheme';
import { DAppPage } from './DAppPage';

/** In ms. The proposal is usually there once the wallet is connected, for which it takes at most half of this time. */
const MAX_WAIT = 30_000;
const error = 'The dApp has not answered. Connect again there.';

/** Shown after a link was opened, until the dApp's session proposal arrives. */
export function WalletConnectPairingScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'WalletConnectPairing'>>();
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { colors, spacing } = useTheme().theme;
  const { isVisible } = useVisibility();
  const text = params?.uri
    ? 'Waiting for session proposal from dApp…'
    : 'Waiting for WalletConnect…';

  useEffect(() => {
    if (!isVisible) return;
    const timer = setTimeout(
      () => navigation.dispatch(StackActions.replace('WalletConnectError', { error })),
      MAX_WAIT,
    );
    return () => clearTimeout(timer);
  }, [isVisible, navigation]);

  return (
    <DAppPage title="WalletConnect">
      <GlassCard>
        <PageNotice icon="link" title="Connecting…" text={text} />
        <ActivityIndicator
          accessibilityLabel="Connecting"
          size="large"
          color={colors.primary}
          style={{ paddingBottom: spacing.xl }}
        />
      </GlassCard>
    </DAppPage>
  );
}
