import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import Animated from 'react-native-reanimated';

import { useVisibility } from '@/components/hooks/useVisibility';
import { PulsingIcon } from '@/components/ui/content/PulsingIcon';
import { Icon } from '@/components/ui/Icon';
import { useEntrance } from '@/components/ui/motion/useEntrance';
import { ListRow } from '@/components/ui/rows/ListRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { RouteParamList } from '@/navigation/routes';
import { useClaimableStore, useVisibleClaimableCount } from '@/stores/claimableStore';
import { useThemeColors } from '@/theme/useTheme';
import { askUntilKnown } from '@/utils/async/askUntilKnown';

const allowances = useClaimableStore.getState;

/** Loads an account's allowances whenever somebody comes to look or refreshes, and announces them if there are any. */
export function Allowances({ address, isRefreshing }: { address: string; isRefreshing: boolean }) {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const count = useVisibleClaimableCount();
  const isOwn = useClaimableStore((state) => state.currentAccountAddress === address);
  const { isVisible } = useVisibility();

  useEffect(() => {
    if (isRefreshing || !isVisible) return;
    return askUntilKnown(async () => {
      await allowances().fetchApprovals(address);
      return allowances().lastError === null;
    });
  }, [address, isRefreshing, isVisible]);

  if (!isOwn || count === 0) return null;
  return <ClaimableBanner count={count} onPress={() => navigate('ClaimableTokens')} />;
}

function ClaimableBanner({ count, onPress }: { count: number; onPress: () => void }) {
  const { primary, textMuted } = useThemeColors();
  return (
    <Animated.View style={useEntrance({ from: -20, duration: 400 })}>
      <GlassCard borderGlow onPress={onPress}>
        <ListRow
          wraps
          picture={<PulsingIcon name="gift" size={36} color={primary} scale={1.1} duration={800} />}
          title={`You have ${count} ${count === 1 ? 'token' : 'tokens'} to claim`}
          subtitle="Tap to view and claim"
          right={<Icon name="chevron-forward" size={18} color={textMuted} />}
        />
      </GlassCard>
    </Animated.View>
  );
}
