import { type RouteProp, useRoute } from '@react-navigation/native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import type { RouteParamList } from '@/navigation/routes';
import { useThemeColors } from '@/theme/useTheme';
import { DAppPage } from './DAppPage';
import { useCloseScreen } from '@/components/shell/useCloseScreen';

export function WalletConnectErrorScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'WalletConnectError'>>();
  const leave = useCloseScreen();
  return (
    <DAppPage
      title="WalletConnect"
      buttons={<GlassButton size="lg" label="Close" onPress={leave} fullWidth />}
    >
      <PageNotice
        icon="alert-circle"
        iconColor={useThemeColors().error}
        title="Connection error"
        text={params?.error || 'Failed to connect'}
      />
    </DAppPage>
  );
}
