import type { AccountType } from '@/services/model/types';

/** How the wallet was protected when the account was stored. Only stored, never used. */
export type StoredAuthMethod = 'pin' | 'biometric';

/** A standard account's encrypted key, in the secure store. */
export interface AccountSecretRecord {
  accountId: string;
  encryptedPrivateKey: string;
  authMethod: StoredAuthMethod;
}

/** The data of a stored account that can be read without authentication, in the key-value store. */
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
