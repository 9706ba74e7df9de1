import {
  AccountType,
  type AccountRecord,
  type CommonAccountFields,
  type OwnKind,
  type RekeyedAccountRecord,
} from './types';

export type OwnAccount = Exclude<AccountRecord, RekeyedAccountRecord>;
export type KeyHolder = Exclude<OwnAccount, { type: typeof AccountType.WATCH }>;

/**
 * The account as if it weren't rekeyed. A rekey applies to one network only: the account's own key still signs on the
 * other network, and for all accounts that are rekeyed to it.
 */
export function ownAccount(account: AccountRecord): OwnAccount {
  if (account.type !== AccountType.REKEYED) return account;
  const { type, authAddress, originalOwner, canSign, rekeyedFrom, rekeyedAt, ownKind, ...common } =
    account;
  // Earlier versions stored no `ownKind`, but these fields are only set if the account had a key
  return { ...common, ...(ownKind ?? (originalOwner || rekeyedFrom ? standardKind : watchKind)) };
}

/** Whether the account's own key is on this phone, so that deleting the account also deletes the key. */
export function hasOwnKey(account: AccountRecord): boolean {
  return ownAccount(account).type === AccountType.STANDARD;
}

/** Whether a key can be added for the address: it isn't in the wallet yet, or only as a watch account. */
export const canAddKeyTo = (known: AccountRecord | undefined): boolean =>
  !known || ownAccount(known).type === AccountType.WATCH;

/** The account that has the key of an address. Prefers a key on this phone to one on a Ledger or a signer phone. */
export function findKeyHolder(
  wallet: { readonly accounts: readonly AccountRecord[] },
  address: string,
): KeyHolder | undefined {
  const accounts = wallet.accounts
    .filter((account) => account.address === address)
    .map((account) => ownAccount(account));
  const ofType = <T extends KeyHolder['type']>(type: T) =>
    accounts.find((account): account is Extract<KeyHolder, { type: T }> => account.type === type);
  return (
    ofType(AccountType.STANDARD) ?? ofType(AccountType.LEDGER) ?? ofType(AccountType.REMOTE_SIGNER)
  );
}

/** The record of a rekeyed account. */
export function rekeyedAccount(
  account: AccountRecord,
  rekey: Pick<RekeyedAccountRecord, 'authAddress' | 'canSign' | 'rekeyedAt' | 'rekeyedFrom'>,
): RekeyedAccountRecord {
  const { common, kind } = splitFields(ownAccount(account));
  return {
    ...common,
    ...rekey,
    type: AccountType.REKEYED,
    originalOwner: kind.type === AccountType.STANDARD,
    ownKind: kind,
  };
}

/** Replaces the fields that depend on the account's type. */
export function withKind(account: OwnAccount, kind: OwnKind): OwnAccount {
  return { ...splitFields(account).common, ...kind };
}

/** Like `withKind`, but a rekeyed account stays rekeyed, and its `ownKind` is replaced. */
export function withOwnKind(account: AccountRecord, kind: OwnKind): AccountRecord {
  const own = withKind(ownAccount(account), kind);
  if (account.type !== AccountType.REKEYED) return own;
  const { authAddress, canSign, rekeyedAt, rekeyedFrom } = account;
  return rekeyedAccount(own, { authAddress, canSign, rekeyedAt, rekeyedFrom });
}

export const standardKind = {
  type: AccountType.STANDARD,
  mnemonic: '',
  hasBackup: false,
} satisfies OwnKind;
export const watchKind: OwnKind = { type: AccountType.WATCH, source: 'manual_import' };

function splitFields(account: OwnAccount): { common: CommonAccountFields; kind: OwnKind } {
  const {
    id,
    address,
    publicKey,
    label,
    color,
    isHidden,
    createdAt,
    importedAt,
    lastUsed,
    avatarUrl,
    avatarUpdatedAt,
    ...kind
  } = account;
  const common = {
    id,
    address,
    publicKey,
    label,
    color,
    isHidden,
    createdAt,
    importedAt,
    lastUsed,
    avatarUrl,
    avatarUpdatedAt,
  };
  return { common, kind };
}
