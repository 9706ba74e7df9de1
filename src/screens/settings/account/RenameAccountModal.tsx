import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { AppModal } from '@/components/modals/AppModal';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface RenameAccountModalProps {
  initialName?: string;
  accountDisplayName?: string;
  isSubmitting?: boolean;
  onCancel: () => void;
  /** With the name without blanks around it. The opener closes the dialog. */
  onConfirm: (name: string) => void;
}

const LONGEST_NAME = 40;

/** Shown as long as it is there; each opening begins with the account's present name. */
export function RenameAccountModal({
  initialName = '',
  accountDisplayName,
  isSubmitting = false,
  onCancel,
  onConfirm,
}: RenameAccountModalProps) {
  const styles = useThemedStyles(createStyles);
  const [name, setName] = useState(initialName);
  const [isTouched, setIsTouched] = useState(false);
  const trimmed = name.trim();
  const isMissing = isTouched && trimmed === '';

  const confirm = () => {
    setIsTouched(true);
    if (trimmed && !isSubmitting) onConfirm(trimmed);
  };

  return (
    <AppModal transparent animationType="fade" statusBarTranslucent onRequestClose={onCancel}>
      <KeyboardAwareScrollView
        extraScrollHeight={50}
        style={styles.overlay}
        contentContainerStyle={styles.middle}
      >
        <View accessibilityViewIsModal style={styles.card}>
          <View>
            <Text accessibilityRole="header" style={styles.title}>
              Rename Account
            </Text>
            <Text style={styles.text}>Choose a new name for this account.</Text>
            {accountDisplayName && (
              <Text numberOfLines={2} style={styles.current}>
                {accountDisplayName}
              </Text>
            )}
          </View>
          <GlassInput
            accessibilityLabel="Account name"
            placeholder="Account name"
            autoFocus
            editable={!isSubmitting}
            maxLength={LONGEST_NAME}
            returnKeyType="done"
            value={name}
            onChangeText={(text) => {
              setName(text);
              setIsTouched(true);
            }}
            onSubmitEditing={confirm}
            error={isMissing}
            errorMessage="Account name cannot be empty."
          />
          <ButtonRow>
            <GlassButton
              variant="secondary"
              label="Cancel"
              disabled={isSubmitting}
              onPress={onCancel}
              fullWidth
            />
            <GlassButton
              label="Save"
              disabled={trimmed === ''}
              loading={isSubmitting}
              onPress={confirm}
              fullWidth
            />
          </ButtonRow>
        </View>
      </KeyboardAwareScrollView>
    </AppModal>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    overlay: { flex: 1, backgroundColor: colors.overlay },
    middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.md },
    card: {
      width: '100%',
      maxWidth: 420,
      gap: spacing.md,
      padding: spacing.lg,
      borderRadius: borderRadius.xl,
      backgroundColor: colors.surfaceElevated,
    },
    title: { ...typography.heading3, color: colors.text },
    text: { ...typography.body, color: colors.textSecondary },
    current: { ...typography.body, fontWeight: '600', marginTop: spacing.sm, color: colors.text },
  });
