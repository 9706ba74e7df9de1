import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { GlassCard } from '../../components/GlassCard';
import { UniversalHeader } from '../../components/UniversalHeader';
import type { Theme } from '../../theme/theme';
import { useThemedStyles } from '../../theme/useTheme';
import type { SettingsStackParamList } from '../routes';
import { SettingsRow } from './SettingsRow';

export function SettingsScreen() {
  const { navigate } = useNavigation<NavigationProp<SettingsStackParamList>>();
  const styles = useThemedStyles(createStyles);
  return (
    <SafeAreaView edges={['top']} style={styles.screen}>
      <UniversalHeader title="Settings" showAccountSelector={false} />
      <ScrollView contentContainerStyle={styles.content}>
        <GlassCard>
          <SettingsRow
            icon="settings-outline"
            label="Security Settings"
            onPress={() => navigate('SecuritySettings')}
          />
          <SettingsRow
            icon="qr-code-outline"
            label="Air-gapped Signing"
            onPress={() => navigate('RemoteSignerSettings')}
          />
        </GlassCard>
      </ScrollView>
    </SafeAreaView>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ screen: { flex: 1 }, content: { padding: spacing.md } });
