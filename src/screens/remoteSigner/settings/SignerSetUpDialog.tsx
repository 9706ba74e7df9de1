import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Icon } from '@/components/ui/Icon';
import { ModalCard } from '@/components/signing/card/ModalCard';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface SignerSetUpDialogProps {
  isBusy: boolean;
  onSubmit: (deviceName: string) => void;
  onCancel: () => void;
}

/** Asks for the name under which wallets will know the new signer phone. */
export function SignerSetUpDialog({ isBusy, onSubmit, onCancel }: SignerSetUpDialogProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const [text, setText] = useState('');
  const name = text.trim();
  const submit = () => {
    if (name) onSubmit(name);
    else showDialog('Error', 'Please enter a device name');
  };
  return (
    <ModalCard onRequestClose={onCancel}>
      <Icon name="key" size={32} color={primary} />
      <Text accessibilityRole="header" style={styles.title}>
        Set Up Signer Mode
      </Text>
      <Text style={styles.text}>
        Enter a name for this signer device. This name will be shown when pairing with other
        devices.
      </Text>
      <GlassInput
        accessibilityLabel="Device Name"
        placeholder="e.g., My Secure Phone"
        autoFocus
        returnKeyType="done"
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        containerStyle={styles.wide}
      />
      <ButtonRow>
        <GlassButton
          variant="secondary"
          label="Cancel"
          disabled={isBusy}
          onPress={onCancel}
          fullWidth
        />
        <GlassButton label="Set Up" loading={isBusy} disabled={!name} onPress={submit} fullWidth />
      </ButtonRow>
    </ModalCard>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    wide: { width: '100%' },
  });
