import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { ButtonRow } from '../../components/ButtonRow';
import { GlassButton } from '../../components/GlassButton';
import type { HomeStackParamList } from '../routes';

export function HomeActions() {
  const { navigate } = useNavigation<NavigationProp<HomeStackParamList>>();
  return (
    <ButtonRow>
      <GlassButton pill icon="arrow-up" label="Send" onPress={() => navigate('Send')} fullWidth />
      <GlassButton
        pill
        variant="secondary"
        icon="arrow-down"
        label="Receive"
        onPress={() => navigate('Receive')}
        fullWidth
      />
      <GlassButton
        pill
        variant="secondary"
        icon="time-outline"
        label="History"
        onPress={() => navigate('TransactionHistory')}
        fullWidth
      />
    </ButtonRow>
  );
}
