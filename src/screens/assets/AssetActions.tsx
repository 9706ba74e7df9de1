import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import type { AssetRouteParams, RouteParamList } from '@/navigation/routes';
import { useAppWidth } from '@/platform/views/AppFrame';

/** What can be done with an asset. */
export function AssetActions({ asset, maySwap }: { asset: AssetRouteParams; maySwap: boolean }) {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const { assetName, assetId, accountId, networkId } = asset;
  // Three labels with their icons are too much for a narrow phone
  const hasIcons = useAppWidth() >= 380 || !maySwap;
  return (
    <ButtonRow>
      <GlassButton
        pill
        icon={hasIcons ? 'arrow-up' : undefined}
        label="Send"
        onPress={() => navigate('Send', asset)}
        fullWidth
      />
      {maySwap && (
        <GlassButton
          pill
          variant="secondary"
          icon={hasIcons ? 'swap-horizontal' : undefined}
          label="Swap"
          onPress={() => navigate('Swap', { assetName, assetId, accountId, networkId })}
          fullWidth
        />
      )}
      <GlassButton
        pill
        variant="secondary"
        icon={hasIcons ? 'arrow-down' : undefined}
        label="Receive"
        onPress={() => navigate('Receive', { assetName, assetId, accountId })}
        fullWidth
      />
    </ButtonRow>
  );
}
