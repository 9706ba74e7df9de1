import { useState } from 'react';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { CardModal } from '@/components/modals/CardModal';
import { showDialog } from '@/platform/dialogs/dialogs';

interface SignerSetUpDialogProps {
  isBusy: boolean;
  onSubmit: (deviceName: string) => void;
  onCancel: () => void;
}

/** Asks for the name under which wallets will know the new signer phone. */
export function SignerSetUpDialog({ isBusy, onSubmit, onCancel }: SignerSetUpDialogProps) {
  const [text, setText] = useState('');
  const name = text.trim();
  const submit = () => {
    if (name) onSubmit(name);
    else showDialog('Error', 'Please enter a device name');
  };
  return (
    <CardModal
      title="Set Up Signer Mode"
      text="Enter a name for this signer device. This name will be shown when pairing with other devices. Until you choose Wallet Mode here again, this phone can’t show or send your money."
      onRequestClose={onCancel}
    >
      <GlassInput
        accessibilityLabel="Device Name"
        leftIcon="key"
        placeholder="e.g., My Secure Phone"
        autoFocus
        returnKeyType="done"
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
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
    </CardModal>
  );
}
