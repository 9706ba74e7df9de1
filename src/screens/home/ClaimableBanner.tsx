import Animated from 'react-native-reanimated';

import { PulsingIcon } from '@/components/ui/content/PulsingIcon';
import { Icon } from '@/components/ui/Icon';
import { useEntrance } from '@/components/ui/motion/useEntrance';
import { ListRow } from '@/components/ui/rows/ListRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { useThemeColors } from '@/theme/useTheme';

export function ClaimableBanner({ count, onPress }: { count: number; onPress: () => void }) {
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
