import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';

import { GlassButton } from '../../components/GlassButton';
import type { Theme } from '../../theme/theme';
import { useThemedStyles } from '../../theme/useTheme';
import type { AssetRouteParams, HomeStackParamList } from '../routes';

/** What can be done with an asset. */
export function AssetActions({ asset }: { asset: AssetRouteParams }) {
  const { navigate } = useNavigation<NavigationProp<HomeStackParamList>>();
  const styles = useThemedStyles(createStyles);
  const { assetName, assetId, accountId } = asset;
  return (
    <View style={styles.row}>
      <GlassButton
        pill
        icon="arrow-up"
        label="Send"
        onPress={() => navigate('Send', asset)}
        style={styles.button}
      />
      <GlassButton
        pill
        variant="secondary"
        icon="arrow-down"
        label="Receive"
        onPress={() => navigate('Receive', { assetName, assetId, accountId })}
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
