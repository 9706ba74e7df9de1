import { useState } from 'react';

import { WaitingForConfirmationModal } from '@/components/signing/outcome/WaitingForConfirmationModal';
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
  const [isWaiting, setIsWaiting] = useState(false);
  const waitBriefly = () => {
    setIsWaiting(true);
    setTimeout(() => setIsWaiting(false), 3000);
  };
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
      <GlassButton variant="secondary" label="On its way" onPress={waitBriefly} />
      <WaitingForConfirmationModal visible={isWaiting} onStopWaiting={() => setIsWaiting(false)} />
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
