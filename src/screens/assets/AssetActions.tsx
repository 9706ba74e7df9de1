import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { ActionRow } from '@/components/ui/buttons/ActionRow';
import type { AssetRouteParams, RouteParamList } from '@/navigation/routes';

/** What can be done with an asset. */
export function AssetActions({ asset, maySwap }: { asset: AssetRouteParams; maySwap: boolean }) {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const { assetName, assetId, accountId, networkId } = asset;
  const swap = {
    icon: 'swap-horizontal',
    label: 'Swap',
    onPress: () => navigate('Swap', { assetName, assetId, accountId, networkId }),
  } as const;
  return (
    <ActionRow
      actions={[
        { icon: 'arrow-up', label: 'Send', onPress: () => navigate('Send', asset) },
        ...(maySwap ? [swap] : []),
        {
          icon: 'arrow-down',
          label: 'Receive',
          onPress: () => navigate('Receive', { assetName, assetId, accountId }),
        },
      ]}
    />
  );
}
