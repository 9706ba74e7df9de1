import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import { CardModal } from '@/components/modals/CardModal';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { GlassInput, type GlassInputProps } from '@/components/ui/inputs/GlassInput';
import { validatePasswordStrength } from '@/services/backup/format/passwordStrength';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { StrengthMeter } from './StrengthMeter';

interface PasswordInputModalProps {
  visible: boolean;
  mode: 'create' | 'enter';
  title?: string;
  subtitle?: string;
  onCancel: () => void;
  /** Called with a valid password only. The caller has to close the modal. */
  onConfirm: (password: string) => void;
  isSubmitting?: boolean;
  /** An error of the caller, such as a wrong password. */
  error?: string;
}

const texts = {
  create: {
    title: 'Create Backup Password',
    subtitle:
      'This password will encrypt your backup. Make sure to remember it - you will need it to restore your wallet.',
    confirm: 'Create Backup',
  },
  enter: {
    title: 'Enter Backup Password',
    subtitle: 'Enter the password you used when creating this backup.',
    confirm: 'Decrypt',
  },
};

/** The form is unmounted while the modal is hidden, so that it doesn't keep the password. */
export function PasswordInputModal({ visible, ...form }: PasswordInputModalProps) {
  return visible ? <PasswordForm {...form} /> : null;
}

function PasswordForm(props: Omit<PasswordInputModalProps, 'visible'>) {
  const { mode, onCancel, onConfirm, isSubmitting = false, error } = props;
  const { title = texts[mode].title, subtitle = texts[mode].subtitle } = props;
  const styles = useThemedStyles(createStyles);
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [isTouched, setIsTouched] = useState(false);

  const isNew = mode === 'create';
  const strength = validatePasswordStrength(password);
  const isDifferent = confirmation !== '' && confirmation !== password;
  const isAcceptable = isNew ? strength.isValid && confirmation === password : password !== '';

  function problem(): string | undefined {
    if (!isNew) return password === '' ? 'Please enter your backup password' : undefined;
    if (!strength.isValid) return strength.feedback[0];
    return isDifferent ? 'Passwords do not match' : undefined;
  }
  const message = error || (isTouched ? problem() : undefined);

  const confirm = () => {
    setIsTouched(true);
    if (isAcceptable && !isSubmitting) onConfirm(password);
  };

  return (
    <CardModal title={title} text={subtitle} onRequestClose={isSubmitting ? undefined : onCancel}>
      {isNew && (
        <Note icon="warning" color="warning">
          If you forget this password, you will not be able to restore your backup. Whoever has both
          the file and the password has your whole wallet.
        </Note>
      )}
      <PasswordField
        placeholder="Password"
        autoFocus
        editable={!isSubmitting}
        value={password}
        onChangeText={(text) => {
          setPassword(text);
          setIsTouched(true);
        }}
        error={isTouched && message !== undefined}
      />
      {isNew && (
        <View style={styles.line}>
          {password !== '' && <StrengthMeter score={strength.score} />}
        </View>
      )}
      {isNew && (
        <PasswordField
          placeholder="Confirm password"
          editable={!isSubmitting}
          returnKeyType="done"
          value={confirmation}
          onChangeText={setConfirmation}
          onSubmitEditing={confirm}
          error={isDifferent}
        />
      )}
      {(isNew || message !== undefined) && (
        <LiveText accessibilityRole="alert" style={styles.error}>
          {message}
        </LiveText>
      )}
      <ButtonRow>
        <GlassButton
          variant="secondary"
          label="Cancel"
          disabled={isSubmitting}
          onPress={onCancel}
          fullWidth
        />
        <GlassButton
          label={texts[mode].confirm}
          disabled={!isAcceptable}
          loading={isSubmitting}
          onPress={confirm}
          fullWidth
        />
      </ButtonRow>
    </CardModal>
  );
}

function PasswordField({ placeholder, ...field }: GlassInputProps & { placeholder: string }) {
  const [isShown, setIsShown] = useState(false);
  const colors = useThemeColors();
  return (
    <GlassInput
      {...field}
      borderColor={field.error ? colors.error : undefined}
      accessibilityLabel={placeholder}
      placeholder={placeholder}
      secureTextEntry={!isShown}
      autoCapitalize="none"
      autoCorrect={false}
      rightIcon={isShown ? 'eye-off-outline' : 'eye-outline'}
      rightIconLabel={isShown ? 'Hide password' : 'Show password'}
      onRightIconPress={() => setIsShown(!isShown)}
    />
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    // Both lines take up their space even when they are empty, so that nothing moves while the user types
    line: { minHeight: typography.bodySmall.lineHeight },
    error: {
      ...typography.bodySmall,
      minHeight: typography.bodySmall.lineHeight,
      color: colors.error,
    },
  });
