import type { StandardAccountRecord } from '@/services/model/types';

/** Sample accounts and keys for tests that don't depend on their content. */
export const standardAccount = (id: string): StandardAccountRecord => ({
  id,
  address: `ADDRESS OF ${id}`,
  publicKey: '00'.repeat(32),
  type: 'standard',
  color: '#4ECDC4',
  isHidden: false,
  createdAt: '2026-01-01T00:00:00.000Z',
  lastUsed: '2026-01-01T00:00:00.000Z',
  mnemonic: '',
  hasBackup: true,
});

export const keyOf = (id: string): Uint8Array => new Uint8Array(64).fill(id.charCodeAt(0));
