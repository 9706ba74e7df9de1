import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { AppSettingsButton } from '@/components/ui/buttons/AppSettingsButton';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { Screen } from '@/components/ui/layout/Screen';
import { Toggle } from '@/components/ui/buttons/Toggle';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import type { BiometricObstacle } from '@/services/keyStore/biometrics';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { AutoLockOptions } from './AutoLockOptions';
import { formatMinutes, useAutoLock } from './useAutoLock';
import { useBiometricSwitch } from './useBiometricSwitch';

const obstacleTexts: Record<BiometricObstacle, string> = {
  noScanner: 'This phone has no fingerprint or face scanner that Zun Wallet can use.',
  notEnrolled:
    'No fingerprint or secure face recognition is set up on this phone. Set one up in its settings.',
  denied: 'Zun Wallet is not allowed to use Face ID. Allow it in the phone’s settings.',
};

export function SecuritySettingsScreen() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const autoLock = useAutoLock();
  const biometrics = useBiometricSwitch();
  const bottomPadding = useBottomPadding();
  const neverLocks = autoLock.period === 'never';

  return (
    <Screen>
      <UniversalHeader
        title="Security"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      {autoLock.isLoading ? (
        <Text style={styles.loading}>Loading...</Text>
      ) : (
        <KeyboardAwareScrollView
          extraScrollHeight={70} // also shows the button below the field
          contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
        >
          <Text
            accessibilityRole="header"
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={styles.section}
          >
            PIN Authentication
          </Text>
          <GlassCard>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel="Change PIN"
              onPress={() => navigation.navigate('ChangePin')}
              style={({ pressed }) => [styles.row, pressed && styles.pressed]}
            >
              <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
                Change PIN
              </Text>
              <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
                →
              </Text>
            </Pressable>
            <View
              aria-disabled={!biometrics.isAvailable}
              style={[styles.row, !biometrics.isAvailable && styles.dimmed]}
            >
              <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
                Biometric Authentication
              </Text>
              <Toggle
                accessibilityLabel="Biometric Authentication"
                disabled={!biometrics.isAvailable}
                value={biometrics.isOn}
                onValueChange={biometrics.change}
              />
            </View>
            {biometrics.obstacle && (
              <View style={styles.obstacle}>
                <Text style={styles.text}>{obstacleTexts[biometrics.obstacle]}</Text>
                {biometrics.obstacle === 'denied' && <AppSettingsButton />}
              </View>
            )}
          </GlassCard>

          <Text
            accessibilityRole="header"
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={styles.section}
          >
            Auto-Lock Timeout
          </Text>
          <GlassCard>
            <Text style={[styles.text, styles.period]}>
              {autoLock.period === 'never'
                ? 'Auto-lock is disabled'
                : `Locks after ${formatMinutes(autoLock.period)} of inactivity`}
            </Text>
            <AutoLockOptions selected={autoLock.selected} onSelect={autoLock.select} />
            {autoLock.selected === 'custom' && (
              <View style={styles.custom}>
                <GlassInput
                  label="Custom timeout (minutes):"
                  accessibilityLabel="Custom timeout (minutes)"
                  placeholder="Enter minutes (1-1440)"
                  keyboardType="number-pad"
                  maxLength={4}
                  value={autoLock.customText}
                  onChangeText={autoLock.setCustomText}
                />
                <GlassButton label="Save" onPress={autoLock.saveCustom} />
                <Text style={styles.text}>Enter a value between 1 and 1440 minutes (24 hours)</Text>
              </View>
            )}
          </GlassCard>

          <GlassCard>
            <Text
              accessibilityRole="header"
              maxFontSizeMultiplier={MAX_LABEL_SCALE}
              style={styles.label}
            >
              Security Notice
            </Text>
            <Text style={styles.text}>
              Auto-lock helps protect your wallet when you&apos;re not actively using the app. The
              timeout is based on user activity - navigation, scrolling, and tapping will reset the
              timer.
            </Text>
            {neverLocks && (
              <Text style={[styles.text, styles.warning]}>
                ⚠️ With auto-lock disabled, your wallet will remain unlocked until you manually lock
                it or close the app.
              </Text>
            )}
          </GlassCard>
        </KeyboardAwareScrollView>
      )}
    </Screen>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    loading: { ...typography.body, color: colors.textSecondary, textAlign: 'center' },
    content: { padding: spacing.md, paddingTop: spacing.sm, gap: spacing.md },
    section: {
      ...typography.heading3,
      color: colors.text,
      alignSelf: 'flex-start',
      marginTop: spacing.sm,
    },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.md,
      minHeight: 48,
      borderRadius: borderRadius.sm,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    dimmed: { opacity: 0.5 },
    label: { ...typography.body, flexShrink: 1, fontWeight: '500', color: colors.text },
    obstacle: { gap: spacing.sm, paddingVertical: spacing.xs },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    period: { marginBottom: spacing.sm },
    custom: { gap: spacing.sm, marginTop: spacing.sm },
    warning: { color: colors.warning, marginTop: spacing.sm },
  });
