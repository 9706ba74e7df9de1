import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import { useLedgerDevices } from '@/components/ledger/useLedgerDevices';
import { showDialog } from '@/platform/dialogs/dialogs';
import { findKeyHolder, ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType, type WalletRecord } from '@/services/model/types';
import { NetworkId } from '@/services/network/networks';
import { lastKnownAuthAddress } from '@/services/secure/signers';
import { NOT_VALIDATED } from '@/services/transactions/check/rekeyValidation';
import { readSigningKeysOn } from '@/services/transactions/check/signingKeys';
import { TransactionService } from '@/services/transactions/TransactionService';
import { type RekeyMethod, textsOf } from './rekeyTexts';

export type RekeyChoice = ReturnType<typeof useRekeyChoice>;

/** The selected network, method and target of a rekey, and the errors that prevent it. */
export function useRekeyChoice(account: AccountRecord, wallet: WalletRecord) {
  const [networkId, setNetworkId] = useState<NetworkId>(NetworkId.ZUN_MAINNET);
  const [method, setMethod] = useState<RekeyMethod>('standard');
  const [targetIds, setTargetIds] = useState<Partial<Record<RekeyMethod, string>>>({});
  /** The address whose signer phone has proved that it has the key. */
  const [verifiedAddress, setVerifiedAddress] = useState<string>();

  const kinds = wallet.accounts.map((record) => `${record.id} ${ownAccount(record).type}`);
  const signerKey = `${account.address} ${networkId} ${lastKnownAuthAddress(account)} ${kinds}`;
  const reading = useDebouncedQuery(signerKey, () => readSigningKeysOn(networkId, account.address));
  const keys = reading.data;
  useRegularRetry(keys && !keys.current ? reading.refetchQuietly : undefined);
  const isRekeyed = !!keys?.current && keys.current !== account.address;
  const isReversible = isRekeyed || !!keys?.next.length;
  const isControlled = isReversible && !!keys.current && !!findKeyHolder(wallet, keys.current);
  if (method === 'reverse' && keys && !isReversible) setMethod('standard');

  const others = wallet.accounts.filter(({ id }) => id !== account.id);
  const candidates = {
    standard: others.filter((other) => other.type === AccountType.STANDARD),
    ledger: others.filter((other) => other.type === AccountType.LEDGER),
    airgap: others.filter((other) => other.type === AccountType.REMOTE_SIGNER),
    reverse: [account],
  };
  const available: AccountRecord[] = candidates[method];
  const onlyCandidate = method !== 'standard' && available.length === 1 ? available[0] : undefined;
  const target = available.find(({ id }) => id === targetIds[method]) ?? onlyCandidate;

  const devices = useLedgerDevices().map(({ id }) => id);
  const validation = useDebouncedQuery(target && `${signerKey} ${target.address} ${devices}`, () =>
    TransactionService.validateRekeyTransaction(
      account.address,
      target!.address,
      wallet,
      networkId,
    ),
  );
  useRegularRetry(validation.data?.includes(NOT_VALIDATED) ? validation.refetchQuietly : undefined);
  const isOwnKeyElsewhere = !findKeyHolder(wallet, account.address);
  // Also when a rekey is reversed: the account's own key, which signs again, may be on a signer phone
  const isOnSigner = !!target && ownAccount(target).type === AccountType.REMOTE_SIGNER;

  return {
    networkId,
    setNetworkId,
    method,
    texts: textsOf(method, isOwnKeyElsewhere),
    isOwnKeyElsewhere,
    candidates,
    target,
    /** Whose keys may sign for the account on the selected network. Undefined while they are looked up. */
    keys,
    isRekeyed,
    isReversible,
    isControlled,
    /** Undefined during the validation. */
    validationErrors: validation.data,
    isVerified: isOnSigner && verifiedAddress === target.address,
    needsVerification: isOnSigner && verifiedAddress !== target.address,
    markVerified: () => setVerifiedAddress(target?.address),
    checkAgain() {
      reading.refetch();
      validation.refetch();
    },
    chooseMethod(next: RekeyMethod) {
      if (next === method) return;
      if (next === 'reverse' && !isControlled) {
        showDialog(
          'Cannot Remove Rekey',
          'You do not have signing authority for this rekeyed account',
        );
        return;
      }
      setMethod(next);
      setVerifiedAddress(undefined);
    },
    chooseTarget({ id }: AccountRecord) {
      setTargetIds({ ...targetIds, [method]: id });
      setVerifiedAddress(undefined);
    },
  };
}
