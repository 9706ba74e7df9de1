import { StyleSheet, View } from 'react-native';

import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { Note } from '@/components/ui/content/Note';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { SettingToggle } from '@/components/ui/rows/SettingsRow';
import { SettingsSection } from '@/components/ui/rows/SettingsSection';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { NumberInputSetting } from './NumberInputSetting';
import type { NotificationSettings } from './useNotificationSettings';

type Switch =
  'messages' | 'zunPayments' | 'arc200Transfers' | 'arc72Transfers' | 'outgoingConfirmations';

const ONE_ZUN = 1_000_000;

interface NotificationCardsProps {
  settings: NotificationSettings;
  isWatchAccount: boolean;
}

export function NotificationCards({ settings, isWatchAccount }: NotificationCardsProps) {
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const { isEnabled, preferences, change } = settings;
  const switchFor = (field: Switch) => ({
    value: preferences[field],
    onValueChange: (value: boolean) => change({ [field]: value }),
    disabled: !isEnabled || (field === 'messages' && isWatchAccount),
  });
  return (
    <KeyboardAwareScrollView
      contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
    >
      <SettingsSection title="Push Notifications" icon="notifications">
        <SettingToggle
          icon="notifications"
          label="Enable Push Notifications"
          description="Receive notifications for wallet activity"
          value={isEnabled}
          onValueChange={settings.setEnabled}
          disabled={settings.isSaving}
        />
      </SettingsSection>
      <SettingsSection title="Messages" icon="chatbubbles">
        {isWatchAccount && (
          <View style={styles.warning}>
            <Note icon="warning" color="warning">
              Watch-only accounts cannot decrypt messages
            </Note>
          </View>
        )}
        <SettingToggle
          icon="chatbubble"
          label="New Messages"
          description="Get notified when you receive encrypted messages"
          {...switchFor('messages')}
        />
      </SettingsSection>
      <SettingsSection title="Transactions" icon="swap-horizontal">
        <SettingToggle
          icon="arrow-down"
          label="Incoming ZUN"
          description="Get notified for incoming ZUN payments"
          {...switchFor('zunPayments')}
        />
        <NumberInputSetting
          icon="funnel"
          label="Minimum ZUN Amount"
          description="Only notify for amounts above this threshold"
          suffix="ZUN"
          value={preferences.minZunAmount / ONE_ZUN}
          onValueChange={(coins) => change({ minZunAmount: coins * ONE_ZUN })}
          disabled={!isEnabled || !preferences.zunPayments}
        />
        <SettingToggle
          icon="cube"
          label="ARC-200 Tokens"
          description="Get notified for incoming token transfers"
          {...switchFor('arc200Transfers')}
        />
        <SettingToggle
          icon="image"
          label="NFT Transfers"
          description="Get notified when you receive NFTs"
          {...switchFor('arc72Transfers')}
        />
        <SettingToggle
          icon="arrow-up"
          label="Outgoing Confirmations"
          description="Get notified when your sent transactions confirm"
          {...switchFor('outgoingConfirmations')}
        />
      </SettingsSection>
      <Note icon="information-circle" color="primary">
        Push notifications are sent via secure servers. Message content is never shared - only
        notification that a message was received.
      </Note>
    </KeyboardAwareScrollView>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    warning: { paddingHorizontal: spacing.md, paddingTop: spacing.md },
  });
