import { type RouteProp, useRoute } from '@react-navigation/native';
import { ActivityIndicator } from 'react-native';

import { PageNotice } from '@/components/ui/content/PageNotice';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { RouteParamList } from '@/navigation/routes';
import { useTheme } from '@/theme/useTheme';
import { DAppPage } from './DAppPage';

/** Shown after a link was opened, until the dApp's session proposal arrives. */
export function WalletConnectPairingScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'WalletConnectPairing'>>();
  const { colors, spacing } = useTheme().theme;
  const text = params?.uri
    ? 'Waiting for session proposal from dApp…'
    : 'Waiting for WalletConnect…';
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
