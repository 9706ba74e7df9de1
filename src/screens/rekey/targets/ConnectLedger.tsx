import { useState } from 'react';

import { LedgerConnectionModal } from '@/components/ledger/LedgerConnectionModal';
import { GlassButton } from '@/components/ui/buttons/GlassButton';

interface ConnectLedgerProps {
  /** The device that is selected in the sheet. */
  deviceId?: string;
  /** Hides the button. The sheet stays open, as its search finds devices that may already be enough. */
  isNeeded?: boolean;
}

/** A button that opens the sheet in which a Ledger is connected. */
export function ConnectLedger({ deviceId, isNeeded = true }: ConnectLedgerProps) {
  const [isConnecting, setIsConnecting] = useState(false);
  const close = () => setIsConnecting(false);
  return (
    <>
      {isNeeded && (
        <GlassButton
          variant="secondary"
          icon="bluetooth"
          label="Connect Ledger"
          onPress={() => setIsConnecting(true)}
        />
      )}
      <LedgerConnectionModal
        visible={isConnecting}
        title="Connect Ledger"
        description="Connect the Ledger device that controls the selected account."
        initialDeviceId={deviceId}
        onClose={close}
        onConnected={close}
      />
    </>
  );
}
