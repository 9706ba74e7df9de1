import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useLedgerDevices } from '@/components/ledger/useLedgerDevices';
import { showDialog } from '@/platform/dialogs/dialogs';
import { findKeyHolder, ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType, type WalletRecord } from '@/services/model/types';
import { NetworkId } from '@/services/network/networks';
import { lastKnownAuthAddress, readAuthAddress } from '@/services/secure/signers';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { RekeyMethod } from './rekeyTexts';

export type RekeyChoice = ReturnType<typeof useRekeyChoice>;

/** Where, how and to whom an account is to be rekeyed, and what stands against that. */
export function useRekeyChoice(account: AccountRecord, wallet: WalletRecord) {
  const [networkId, setNetworkId] = useState<NetworkId>(NetworkId.ZUN_MAINNET);
  const [method, setMethod] = useState<RekeyMethod>('standard');
  const [targetIds, setTargetIds] = useState<Partial<Record<RekeyMethod, string>>>({});
  /** The address whose signer phone has shown that it holds the key. */
  const [proven, setProven] = useState<string>();

  const where = `${account.address} ${networkId} ${lastKnownAuthAddress(account)}`;
  const status = useDebouncedQuery(where, () => readStatus(account.address, networkId));
  const authAddress = status.data?.authAddress;
  const isControlled = !!authAddress && !!findKeyHolder(wallet, authAddress);
  if (method === 'reverse' && status.data && !authAddress) setMethod('standard');

  const others = wallet.accounts.filter(({ id }) => id !== account.id);
  const candidates = {
    standard: others.filter((other) => other.type === AccountType.STANDARD),
    ledger: others.filter((other) => other.type === AccountType.LEDGER),
    airgap: others.filter((other) => other.type === AccountType.REMOTE_SIGNER),
    reverse: [account],
  };
  const offered: AccountRecord[] = candidates[method];
  const only = method !== 'standard' && offered.length === 1 ? offered[0] : undefined;
  const target = offered.find(({ id }) => id === targetIds[method]) ?? only;

  const devices = useLedgerDevices().map(({ id }) => id);
  const kinds = wallet.accounts.map((held) => `${held.id} ${ownAccount(held).type}`);
  const validation = useDebouncedQuery(
    target && `${where} ${target.address} ${kinds} ${devices}`,
    () =>
      TransactionService.validateRekeyTransaction(
        account.address,
        target!.address,
        wallet,
        networkId,
      ),
  );
  // A removal, too, may hand the account to a signer phone: the one that is said to hold its own key
  const isOnSigner = !!target && ownAccount(target).type === AccountType.REMOTE_SIGNER;

  return {
    networkId,
    setNetworkId,
    method,
    candidates,
    target,
    status: status.data,
    isControlled,
    /** Nothing while they are being found out. */
    objections: validation.data,
    isVerified: isOnSigner && proven === target.address,
    needsProof: isOnSigner && proven !== target.address,
    markVerified: () => setProven(target?.address),
    checkAgain() {
      status.refetch();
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
      setProven(undefined);
    },
    chooseTarget({ id }: AccountRecord) {
      setTargetIds({ ...targetIds, [method]: id });
      setProven(undefined);
    },
  };
}

async function readStatus(
  address: string,
  networkId: NetworkId,
): Promise<{ authAddress?: string; hasFailed?: true }> {
  try {
    return { authAddress: await readAuthAddress(address, networkId) };
  } catch (error) {
    console.error('Failed to fetch rekey info:', error);
    return { hasFailed: true };
  }
}
