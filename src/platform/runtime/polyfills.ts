import 'react-native-get-random-values'; // algosdk looks for random values once, while it loads
import { Buffer } from 'buffer';

globalThis.Buffer = Buffer as never; // the QR, Ledger and WalletConnect libraries read it while loading

/** Whether random values, text encoding and byte buffers work as everything else expects. */
export function testCryptoPolyfills(): boolean {
  try {
    const bytes = globalThis.crypto.getRandomValues(new Uint8Array(16));
    const text = new TextDecoder().decode(new TextEncoder().encode('é'));
    return (
      bytes.some((byte) => byte !== 0) && text === 'é' && Buffer.from('00ff', 'hex')[1] === 255
    );
  } catch {
    return false;
  }
}
