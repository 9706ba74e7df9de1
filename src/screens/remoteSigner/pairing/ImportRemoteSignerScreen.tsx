import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { QRCamera } from '@/components/qr/QRCamera';
import { ScanFrame } from '@/components/qr/ScanFrame';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { RemoteSignerPairing } from '@/services/signer/protocol';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { PairingPreview } from './PairingPreview';
import { readPairing } from './readPairing';
import { useAppWidth } from '@/platform/views/AppFrame';

const refusal = {
  title: 'Camera permission denied',
  text: 'Please enable camera access in your device settings to scan QR codes.',
  action: 'Request Permission',
};

/** Imports accounts from a signer phone, which keeps their keys. */
export function ImportRemoteSignerScreen() {
  const close = useCloseScreen();
  const [pairing, setPairing] = useState<RemoteSignerPairing>();
  return (
    <Screen>
      <UniversalHeader
        title="Import Air-gapped Signer"
        showBackButton
        onBackPress={close}
        showAccountSelector={false}
      />
      {pairing ? (
        <PairingPreview
          pairing={pairing}
          onScanAgain={() => setPairing(undefined)}
          onDone={close}
        />
      ) : (
        <PairingScanner onScan={setPairing} />
      )}
    </Screen>
  );
}

function PairingScanner({ onScan }: { onScan: (pairing: RemoteSignerPairing) => void }) {
  const styles = useThemedStyles(createStyles);
  const width = useAppWidth();
  const lastRejected = useRef<string>(undefined);
  const isDialogOpen = useRef(false);

  const read = (text: string) => {
    if (text === lastRejected.current) return; // it is still in front of the camera
    const { pairing, refusal } = readPairing(text);
    if (pairing) return onScan(pairing);
    if (isDialogOpen.current) return; // an animated code changes several times a second
    lastRejected.current = text;
    isDialogOpen.current = true;
    showDialog(...refusal, [{ text: 'OK', onPress: () => (isDialogOpen.current = false) }]);
  };

  return (
    <QRCamera requestsOnMount refusal={refusal} onRead={read}>
      <ScanFrame side={0.7 * width}>
        <Text style={styles.instructions}>Scan the QR code displayed on your signer device</Text>
      </ScanFrame>
    </QRCamera>
  );
}

const createStyles = ({ typography }: Theme) =>
  StyleSheet.create({
    instructions: { ...typography.body, textAlign: 'center', color: '#FFFFFF' },
  });
