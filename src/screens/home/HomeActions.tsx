import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { ActionRow } from '@/components/ui/buttons/ActionRow';
import type { RouteParamList } from '@/navigation/routes';

export function HomeActions() {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  return (
    <ActionRow
      actions={[
        { icon: 'arrow-up', label: 'Send', onPress: () => navigate('Send') },
        { icon: 'arrow-down', label: 'Receive', onPress: () => navigate('Receive') },
        {
          icon: 'time-outline',
          label: 'History',
          onPress: () => navigate('TransactionHistory'),
        },
      ]}
    />
  );
}
