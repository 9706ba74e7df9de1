import 'react-native-get-random-values'; // algosdk looks for random values once, while it loads
import { Buffer } from 'buffer';

globalThis.Buffer = Buffer as never; // the QR, Ledger and WalletConnect libraries read it while loading
