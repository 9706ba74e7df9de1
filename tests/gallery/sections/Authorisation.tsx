import { useState } from 'react';

import { AuthorisationCard } from '@/components/signing/task/AuthorisationCard';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Section } from './Section';

const states = {
  Keypad: {},
  'Finger or face': { offersBiometrics: true },
  'At work': { isProcessing: true },
  'On a Ledger': {
    isProcessing: true,
    isLedgerFlow: true,
    ledgerStatus: 'waiting_for_confirmation',
    ledgerDevice: { name: 'Nano X', connected: true },
  },
  'Lost Ledger': { isProcessing: true, isLedgerFlow: true, ledgerStatus: 'error' },
};

export function Authorisation() {
  const [shown, setShown] = useState<keyof typeof states>();
  const close = () => setShown(undefined);
  return (
    <Section title="Authorisation">
      {Object.keys(states).map((name) => (
        <GlassButton
          key={name}
          variant="secondary"
          label={name}
          onPress={() => setShown(name as keyof typeof states)}
        />
      ))}
      {shown && (
        <AuthorisationCard
          title="Authorize Asset Opt-In"
          message="Authenticate to opt into USDC on Algorand"
          offersBiometrics={false}
          onSuccess={close}
          onCancel={close}
          onLedgerRetry={close}
          {...states[shown]}
        />
      )}
    </Section>
  );
}
