import {
  AccountType,
  type AccountRecord,
  type CommonAccountFields,
  type OwnKind,
  type RekeyedAccountRecord,
  type WalletRecord,
} from './types';

export type OwnAccount = Exclude<AccountRecord, RekeyedAccountRecord>;
export type KeyHolder = Exclude<OwnAccount, { type: typeof AccountType.WATCH }>;

/**
 * The account as it is by itself, without the rekey that one network reports. The key of its address
 * still signs on the other network, and for every account rekeyed to it.
 */
export function ownAccount(account: AccountRecord): OwnAccount {
  if (account.type !== AccountType.REKEYED) return account;
  const { type, authAddress, originalOwner, canSign, rekeyedFrom, rekeyedAt, ownKind, ...common } =
    account;
  // Earlier versions kept only these two signs of an account that had a key
  return { ...common, ...(ownKind ?? (originalOwner || rekeyedFrom ? standardKind : watchKind)) };
}

/** Whether the account's own key is on this phone: it has a recovery phrase, and deleting it loses the key. */
export function hasOwnKey(account: AccountRecord): boolean {
  return ownAccount(account).type === AccountType.STANDARD;
}

/** Whether somebody who brings its key can have the account: it isn't here yet, or only watched. */
export const canTakeOver = (known: AccountRecord | undefined): boolean =>
  !known || ownAccount(known).type === AccountType.WATCH;

/** The account that holds the key of an address: on this phone, else on a Ledger, else on a signer phone. */
export function findKeyHolder(
  wallet: Pick<WalletRecord, 'accounts'>,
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

/** The record of an account while a network reports it as rekeyed. */
export function rekeyedAccount(
  account: AccountRecord,
  rekey: Pick<RekeyedAccountRecord, 'authAddress' | 'canSign' | 'rekeyedAt' | 'rekeyedFrom'>,
): RekeyedAccountRecord {
  const { common, kind } = split(ownAccount(account));
  return {
    ...common,
    ...rekey,
    type: AccountType.REKEYED,
    originalOwner: kind.type === AccountType.STANDARD,
    ownKind: kind,
  };
}

/** The account as one of another kind. */
export function withKind(account: OwnAccount, kind: OwnKind): OwnAccount {
  return { ...split(account).common, ...kind };
}

/** The account with another kind of its own, and rekeyed as before. */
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

function split(account: OwnAccount): { common: CommonAccountFields; kind: OwnKind } {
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
