import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { useAppWidth } from '@/platform/views/AppFrame';
import { useTheme } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';

export function HomeActions() {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  // Three of them share the line of a narrow phone
  const { fontSize } = useTheme().theme.typography.bodySmall;
  const hasIcons = useAppWidth() >= 360;
  const common = { pill: true, fullWidth: true, labelStyle: { fontSize } };
  return (
    <ButtonRow>
      <GlassButton
        {...common}
        icon={hasIcons ? 'arrow-up' : undefined}
        label="Send"
        onPress={() => navigate('Send')}
      />
      <GlassButton
        {...common}
        variant="secondary"
        icon={hasIcons ? 'arrow-down' : undefined}
        label="Receive"
        onPress={() => navigate('Receive')}
      />
      <GlassButton
        {...common}
        variant="secondary"
        icon={hasIcons ? 'time-outline' : undefined}
        label="History"
        onPress={() => navigate('TransactionHistory')}
      />
    </ButtonRow>
  );
}
