import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Icon } from '@/components/ui/Icon';
import { Form } from '@/components/shell/Form';
import { Screen } from '@/components/ui/layout/Screen';
import { Toggle } from '@/components/ui/buttons/Toggle';
import { LiveText } from '@/components/ui/content/LiveText';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { PinField } from '@/components/pin/PinField';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList, SecuritySetupParams } from '@/navigation/routes';
import { useBiometrics } from '@/screens/security/useBiometricSwitch';
import { useSecuritySetup } from './useSecuritySetup';

const introTexts: Record<NonNullable<SecuritySetupParams['source']>, string> = {
  create: 'Secure your wallet',
  mnemonic: 'Secure your wallet',
  qr: 'Secure your imported accounts',
  watch: 'Secure your watch account',
  ledger: 'Secure access to your Ledger accounts',
};

/** The last step of the first setup: sets the PIN and then adds the accounts from the earlier steps. */
export function SecuritySetupScreen() {
  const navigation = useNavigation<NativeStackNavigationProp<RouteParamList>>();
  const { params } = useRoute<RouteProp<RouteParamList, 'SecuritySetup'>>();
  const { colors } = useTheme().theme;
  const styles = useThemedStyles(createStyles);
  const { isAvailable: offersBiometrics } = useBiometrics();
  // A reset, so that the user can't go back from the wallet to a screen with its recovery phrase
  const openWallet = () => navigation.reset({ index: 0, routes: [{ name: 'Main' }] });
  const close = useCloseScreen();
  const form = useSecuritySetup(params ?? {}, params?.returnsToCaller ? close : openWallet);
  const isBusy = form.status !== undefined;

  return (
    <Screen>
      <UniversalHeader
        title="Security Setup"
        showBackButton={navigation.canGoBack()}
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <Form
        contentContainerStyle={styles.content}
        button={
          isBusy ? (
            <View style={styles.busy}>
              <ActivityIndicator color={colors.primary} />
              <LiveText style={styles.text}>{form.status}</LiveText>
            </View>
          ) : (
            <GlassButton
              label="Complete Setup"
              icon="checkmark"
              size="lg"
              fullWidth
              disabled={!form.pin || !form.confirmation}
              onPress={form.complete}
            />
          )
        }
      >
        <Text style={styles.text}>
          {introTexts[form.source]} with a PIN and optional biometric authentication
        </Text>
        <GlassCard padding="lg">
          <View style={styles.fields}>
            {Boolean(params?.secretId) && (
              <GlassInput
                label="Account Name (optional)"
                accessibilityLabel="Account Name (optional)"
                placeholder="Wallet account name"
                autoCapitalize="words"
                autoCorrect={false}
                value={form.accountName}
                onChangeText={form.setAccountName}
                editable={!isBusy}
              />
            )}
            <PinField
              label="Create 6-digit PIN"
              accessibilityLabel="Create 6-digit PIN"
              placeholder="Enter PIN"
              value={form.pin}
              onChangeText={form.setPin}
              editable={!isBusy}
            />
            <PinField
              label="Confirm PIN"
              accessibilityLabel="Confirm PIN"
              placeholder="Confirm PIN"
              value={form.confirmation}
              onChangeText={form.setConfirmation}
              editable={!isBusy}
            />
            {offersBiometrics && (
              <View style={styles.row}>
                <Icon name="finger-print" size={24} color={colors.primary} />
                <Text style={styles.label}>Enable Biometric Authentication</Text>
                <Toggle
                  accessibilityLabel="Enable Biometric Authentication"
                  value={form.wantsBiometrics}
                  onValueChange={form.setWantsBiometrics}
                  disabled={isBusy}
                />
              </View>
            )}
          </View>
        </GlassCard>
      </Form>
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { padding: spacing.md, gap: spacing.lg },
    fields: { gap: spacing.md },
    text: { ...typography.body, color: colors.textSecondary, textAlign: 'center' },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 48 },
    label: { ...typography.body, flex: 1, color: colors.text },
    busy: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      minHeight: 56,
    },
  });
