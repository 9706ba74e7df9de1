import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';

import { GlassButton } from '../../components/GlassButton';
import type { Theme } from '../../theme/theme';
import { useThemedStyles } from '../../theme/useTheme';
import type { HomeStackParamList } from '../routes';

export function HomeActions() {
  const { navigate } = useNavigation<NavigationProp<HomeStackParamList>>();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <GlassButton
        pill
        icon="arrow-up"
        label="Send"
        onPress={() => navigate('Send')}
        style={styles.button}
      />
      <GlassButton
        pill
        variant="secondary"
        icon="arrow-down"
        label="Receive"
        onPress={() => navigate('Receive')}
        style={styles.button}
      />
      <GlassButton
        pill
        variant="secondary"
        icon="time-outline"
        label="History"
        onPress={() => navigate('TransactionHistory')}
        style={styles.button}
      />
    </View>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', gap: spacing.sm },
    button: { flex: 1 },
  });
