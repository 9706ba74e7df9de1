import { useRef, useState } from 'react';

import { showOutcome } from '@/components/signing/outcome/showOutcome';
import type { NetworkId } from '@/services/network/networks';
import type { AssetRecord } from '@/services/network/types';
import { submitAsaOptIn, validateAsaOptIn } from '@/services/transactions/holdings/asaOptIn';
import { explainFailure } from '@/services/transactions/explainFailure';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import { useAuthorisedTask } from '@/components/signing/task/useAuthorisedTask';

export const nameOf = ({ index, params }: AssetRecord): string => params.name || `Asset ${index}`;

interface Choice {
  asset?: AssetRecord;
  /** The minimum balance for the asset, in base units. */
  mbrCost?: bigint;
  error?: string;
}

/** Opts the active account into an asset of this network, after the user has chosen and authorised it. */
export function useOptIn(networkId: NetworkId, onDone: () => void) {
  const account = useActiveAccount();
  const [choice, setChoice] = useState<Choice>({});
  const latest = useRef<AssetRecord>(undefined);
  const { authorise, isProcessing, modal } = useAuthorisedTask();

  async function choose(asset: AssetRecord): Promise<void> {
    if (!account) {
      setChoice({ error: 'No active account found' });
      return;
    }
    latest.current = asset;
    setChoice({ asset });
    const validation = await validateAsaOptIn(account.address, asset.index, networkId);
    if (latest.current !== asset) return;
    setChoice(
      validation.valid
        ? { asset, mbrCost: validation.mbrCost }
        : { error: validation.error || 'Cannot opt-in to this asset' },
    );
  }

  function clear(): void {
    latest.current = undefined;
    setChoice({});
  }

  function optIn(): void {
    const { asset } = choice;
    if (!asset || !account) return;
    const name = nameOf(asset);
    setChoice({ ...choice, error: undefined });
    authorise({
      title: 'Authorize Asset Opt-In',
      message: `Authenticate to opt into ${name}`,
      async run(pin, callbacks) {
        const outcome = await submitAsaOptIn(
          asset.index,
          account.address,
          networkId,
          pin,
          callbacks,
        );
        void useWalletStore.getState().refreshAllBalances();
        return outcome;
      },
      onDone: (outcome) =>
        showOutcome(outcome, {
          subject: 'opt-in',
          success: { title: 'Success', message: `Successfully opted into ${name}` },
          needsConfirmation: true,
          onSent: onDone,
        }),
      onFailed: (error) =>
        setChoice((current) => ({
          ...current,
          error: `Failed to opt-in: ${explainFailure(error)}`,
        })),
    });
  }

  return { ...choice, choose, clear, optIn, isProcessing, authorisation: modal };
}
