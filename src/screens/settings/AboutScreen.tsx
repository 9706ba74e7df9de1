import { useNavigation } from '@react-navigation/native';
import { Image } from 'expo-image';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { appVersion, getUpdateInfo } from '@/platform/updates/buildInfo';
import { openLink } from '@/platform/sharing/openLink';
import { publicPages } from '@/platform/environment';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { useUpdateStore } from '@/stores/updateStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { SettingsRow } from '@/components/ui/rows/SettingsRow';
import { SettingsSection } from '@/components/ui/rows/SettingsSection';

const hostOf = (url: string): string => new URL(url).host;

/** Shows the app's version and its makers, and checks for updates. */
export function AboutScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  // A signer is offline, and its home screen doesn't offer updates for installation
  const canUpdate = !useIsSignerMode();
  return (
    <Screen>
      <UniversalHeader
        title="About"
        showAccountSelector={false}
        showBackButton
        onBackPress={() => navigation.goBack()}
      />
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}>
        <View style={styles.app}>
          <Image
            source={require('../../../assets/icon.png')}
            style={styles.logo}
            accessibilityLabel="Zun Wallet logo"
          />
          <Text accessibilityRole="header" style={styles.name}>
            Zun Wallet
          </Text>
          <Text style={styles.text}>{`Version ${appVersion}`}</Text>
          <Text style={styles.text}>{buildText()}</Text>
          <Text style={styles.text}>A secure, decentralized wallet for the Zun Network</Text>
        </View>
        {canUpdate && <CheckForUpdates />}
        <SettingsSection title="Connect With Us" icon="people">
          <SettingsRow
            icon="logo-twitter"
            label="Follow us on Twitter"
            subtitle={`@${publicPages.twitterHandle}`}
            onPress={() => openURL(publicPages.twitter, 'Twitter')}
          />
          <SettingsRow
            icon="globe-outline"
            label="Visit our website"
            subtitle={hostOf(publicPages.website)}
            onPress={() => openURL(publicPages.website, 'Website')}
          />
        </SettingsSection>
        <SettingsSection title="Developer" icon="code-slash">
          <SettingsRow
            icon="business-outline"
            label="Orvane Software, LLC"
            subtitle={hostOf(publicPages.maker)}
            onPress={() => openURL(publicPages.maker, 'Orvane Software website')}
          />
        </SettingsSection>
        <Text style={styles.text}>{'Built for Zun Network with \u2764\uFE0F'}</Text>
      </ScrollView>
    </Screen>
  );
}

function CheckForUpdates() {
  const isChecking = useUpdateStore((state) => state.isChecking);
  const handleCheckForUpdates = () => void useUpdateStore.getState().checkForUpdate();
  return (
    <GlassButton
      variant="secondary"
      icon="refresh"
      label={isChecking ? 'Checking...' : 'Check for Updates'}
      loading={isChecking}
      onPress={handleCheckForUpdates}
    />
  );
}

function buildText(): string {
  const info = getUpdateInfo();
  if (info.type === 'ota') return [info.id, info.date].filter(Boolean).join(' • ');
  return `Build ${info.buildNumber ?? ''}`.trim();
}

const openURL = (url: string, name: string) =>
  openLink(url, { cannot: `Cannot open ${name}`, failed: `Failed to open ${name}` });

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    app: { alignItems: 'center', gap: spacing.xs, paddingVertical: spacing.md },
    logo: { width: 88, height: 88, marginBottom: spacing.sm, borderRadius: borderRadius.xl },
    name: { ...typography.heading2, color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
