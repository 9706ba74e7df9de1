import { ledgerAccount } from '../../../devnet/ledger/algorandApp.ts';

const { address, secretKey } = ledgerAccount(0);

/** The wallet's record for the first account of the devnet's Ledger. */
export const ledgerRecord = {
  id: 'account_1_ledger',
  address,
  publicKey: Buffer.from(secretKey.slice(32)).toString('hex'),
  type: 'ledger',
  label: 'My Ledger',
  color: '#4ECDC4',
  isHidden: false,
  createdAt: '2026-01-01T00:00:00.000Z',
  lastUsed: '2026-01-01T00:00:00.000Z',
  deviceId: '11415:20735',
  deviceName: 'Devnet Ledger',
  derivationIndex: 0,
  derivationPath: "m/44'/283'/0'/0/0",
};
