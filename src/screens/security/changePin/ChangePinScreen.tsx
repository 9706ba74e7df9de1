import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { Screen } from '@/components/ui/layout/Screen';
import { LiveText } from '@/components/ui/content/LiveText';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { PinField } from '@/components/pin/PinField';
import { PIN_LENGTH } from '@/services/keyStore/pin/pin';
import { ATTEMPTS_BEFORE_ADVICE, MAX_PIN_ATTEMPTS } from '@/services/keyStore/pin/PinAttempts';
import { useAuth } from '@/stores/auth/AuthProvider';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { stepTexts } from './changePinSteps';
import { useChangePin } from './useChangePin';

export function ChangePinScreen() {
  const close = useCloseScreen();
  const { colors } = useTheme().theme;
  const styles = useThemedStyles(createStyles);
  const form = useChangePin(close);
  const { biometricEnabled } = useAuth().authState;
  const bottomPadding = useBottomPadding();
  const { mode, step, pin, isBusy, wrongPins } = form;
  const isLockedOut = step === 'current' && form.isLockedOut;

  if (mode === 'checking' || mode === 'unreadable') {
    return (
      <Screen>
        <UniversalHeader
          title="PIN"
          showBackButton
          onBackPress={close}
          showAccountSelector={false}
        />
        <View style={styles.centre}>
          {mode === 'checking' ? (
            <ActivityIndicator size="large" color={colors.primary} accessibilityLabel="Loading" />
          ) : (
            <>
              <Text style={styles.text}>
                This device’s secure storage cannot be read at the moment.
              </Text>
              <GlassButton label="Try Again" onPress={form.checkForPin} />
            </>
          )}
        </View>
      </Screen>
    );
  }

  const texts = stepTexts(step, mode === 'set');
  return (
    <Screen>
      <UniversalHeader
        title={mode === 'set' ? 'Set PIN' : 'Change PIN'}
        showBackButton
        onBackPress={form.goBack}
        showAccountSelector={false}
      />
      <KeyboardAwareScrollView
        extraScrollHeight={70} // also shows the button below the field
        contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
      >
        <View style={styles.intro}>
          <Text style={styles.progress}>Step {texts.position}</Text>
          <Text
            accessibilityRole="header"
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={styles.title}
          >
            {texts.title}
          </Text>
          <Text style={styles.text}>{texts.message}</Text>
        </View>
        <PinField
          key={step} // a new field for every step, so that each one gets the focus
          accessibilityLabel={texts.title}
          placeholder="••••••"
          size="lg"
          autoFocus
          value={pin}
          onChangeText={form.setPin}
          editable={!isBusy && !isLockedOut}
          blurOnSubmit={false}
          onSubmitEditing={pin.length === PIN_LENGTH ? form.proceed : undefined}
          containerStyle={styles.field}
        />
        <GlassButton
          label={texts.button}
          size="lg"
          fullWidth
          loading={isBusy}
          disabled={pin.length !== PIN_LENGTH || isLockedOut}
          onPress={form.proceed}
        />
        {step === 'current' && wrongPins > 0 && (
          <LiveText style={[styles.text, styles.warning]}>
            {isLockedOut
              ? 'Too many failed PIN attempts. Please try again later.'
              : `Failed attempts: ${wrongPins}/${MAX_PIN_ATTEMPTS}`}
          </LiveText>
        )}
        {step === 'current' && wrongPins >= ATTEMPTS_BEFORE_ADVICE && biometricEnabled && (
          <Text style={styles.help}>
            Forgotten it? In Settings, your fingerprint or face still shows the recovery phrase of
            each account. Write them all down and delete all accounts. Then import them again on the
            home screen, with a new PIN.
          </Text>
        )}
        <Text style={styles.help}>{texts.help}</Text>
      </KeyboardAwareScrollView>
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    centre: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.md,
      padding: spacing.lg,
    },
    content: { padding: spacing.md, gap: spacing.md, alignItems: 'center' },
    intro: { gap: spacing.md, alignItems: 'center' },
    progress: { ...typography.caption, color: colors.textSecondary },
    title: { ...typography.heading2, color: colors.text, textAlign: 'center' },
    text: { ...typography.body, color: colors.textSecondary, textAlign: 'center' },
    warning: { color: colors.error },
    field: { width: '100%' },
    help: { ...typography.bodySmall, color: colors.textSecondary, textAlign: 'center' },
  });
