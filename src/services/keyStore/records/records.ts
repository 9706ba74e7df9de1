import type { AccountType } from '@/services/model/types';

/** How the wallet was guarded when an account was stored. Informational: nothing acts on it. */
export type StoredAuthMethod = 'pin' | 'biometric';

/** A standard account's encrypted key, in the secure store. */
export interface AccountSecretRecord {
  accountId: string;
  encryptedPrivateKey: string;
  authMethod: StoredAuthMethod;
}

/** What may be read of a stored account without authentication, in the key-value store. */
export interface AccountMetadataRecord {
  accountId: string;
  address: string;
  type: AccountType;
  publicData: {
    publicKey: string;
    label: string;
    color: string;
    createdAt: string;
    importedAt?: string;
    avatarUrl?: string;
    avatarUpdatedAt?: string;
  };
  authMethod: StoredAuthMethod;
  lastAccessed: string;
}

export const metadataKeyOf = (accountId: string) => `zun_account_metadata_${accountId}`;

/** Minutes without activity after which the app locks. */
export type PinTimeout = number | 'never';
