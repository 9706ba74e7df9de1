import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { ActionRow } from '@/components/ui/buttons/ActionRow';
import type { AssetRouteParams, RouteParamList } from '@/navigation/routes';
import type { NetworkId } from '@/services/network/networks';

interface AssetActionsProps {
  asset: AssetRouteParams & { networkId: NetworkId };
  canSwap: boolean;
  /** The page shows the asset and its twins as one. */
  withTwins?: boolean;
}

/** Buttons to send, swap and receive an asset. */
export function AssetActions({ asset, canSwap, withTwins }: AssetActionsProps) {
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
        ...(canSwap ? [swap] : []),
        {
          icon: 'arrow-down',
          label: 'Receive',
          onPress: () =>
            navigate('Receive', { assetName, asset: { assetId, networkId, withTwins } }),
        },
      ]}
    />
  );
}
