/** "signer" is for a phone that is kept offline and only signs; changed with a restart. */
export type AppMode = 'wallet' | 'signer';
