import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import { CardModal } from '@/components/modals/CardModal';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface RenameAccountModalProps {
  initialName?: string;
  accountDisplayName?: string;
  isSubmitting?: boolean;
  onCancel: () => void;
  /** Called with the trimmed name. The caller has to close the modal. */
  onConfirm: (name: string) => void;
}

const MAX_NAME_LENGTH = 40;

/** Visible while it is mounted, so that it always starts with the account's current name. */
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
  const isEmpty = isTouched && trimmed === '';

  const confirm = () => {
    setIsTouched(true);
    if (trimmed && !isSubmitting) onConfirm(trimmed);
  };

  return (
    <CardModal
      title="Rename Account"
      text="Choose a new name for this account."
      onRequestClose={onCancel}
    >
      {accountDisplayName && <Text style={styles.current}>{accountDisplayName}</Text>}
      <GlassInput
        accessibilityLabel="Account name"
        placeholder="Account name"
        autoFocus
        editable={!isSubmitting}
        maxLength={MAX_NAME_LENGTH}
        returnKeyType="done"
        value={name}
        onChangeText={(text) => {
          setName(text);
          setIsTouched(true);
        }}
        onSubmitEditing={confirm}
        error={isEmpty}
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
    </CardModal>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({ current: { ...typography.body, fontWeight: '600', color: colors.text } });
