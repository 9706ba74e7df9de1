import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import type { AssetRouteParams, RouteParamList } from '@/navigation/routes';

/** What can be done with an asset. */
export function AssetActions({ asset }: { asset: AssetRouteParams }) {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const { assetName, assetId, accountId } = asset;
  return (
    <ButtonRow>
      <GlassButton
        pill
        icon="arrow-up"
        label="Send"
        onPress={() => navigate('Send', asset)}
        fullWidth
      />
      <GlassButton
        pill
        variant="secondary"
        icon="arrow-down"
        label="Receive"
        onPress={() => navigate('Receive', { assetName, assetId, accountId })}
        fullWidth
      />
    </ButtonRow>
  );
}
