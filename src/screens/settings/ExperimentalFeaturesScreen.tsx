import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet } from 'react-native';

import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { Note } from '@/components/ui/content/Note';
import { Screen } from '@/components/ui/layout/Screen';
import { SettingToggle } from '@/components/ui/rows/SettingsRow';
import { SettingsSection } from '@/components/ui/rows/SettingsSection';
import { useExperimentalStore } from '@/stores/experimentalStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Features that are off until the user enables them here. */
export function ExperimentalFeaturesScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const features = useExperimentalStore();
  return (
    <Screen>
      <UniversalHeader
        title="Experimental Features"
        showBackButton
        onBackPress={() => navigation.goBack()}
      />
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}>
        <Note icon="warning" color="warning">
          These features are still in development and may not work as expected. Enable at your own
          discretion.
        </Note>
        <SettingsSection title="Features" icon="flask">
          <SettingToggle
            icon="swap-horizontal"
            label="DEX Swapping"
            description="Swap tokens directly within the wallet using decentralized exchanges"
            value={features.swapEnabled}
            onValueChange={features.setSwapEnabled}
          />
          <SettingToggle
            icon="chatbubbles"
            label="Encrypted Messaging"
            description="Send and receive end-to-end encrypted messages with other wallet users"
            value={features.messagingEnabled}
            onValueChange={features.setMessagingEnabled}
          />
        </SettingsSection>
        <Note icon="information-circle" color="primary">
          Experimental features will graduate to full features once they are stable and thoroughly
          tested. Feedback is welcome!
        </Note>
      </ScrollView>
    </Screen>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ content: { gap: spacing.md, padding: spacing.md } });
