import 'react-native-get-random-values'; // must come first: algosdk looks for it while loading
import { Buffer } from 'buffer';

globalThis.Buffer = Buffer as never; // the QR, Ledger and WalletConnect libraries need it while loading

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
