import { showOutcome } from '@/components/signing/outcome/showOutcome';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { SourceBalance } from '@/services/network/types';
import {
  HoldingGrewError,
  submitAsaOptOut,
  validateAsaOptOut,
} from '@/services/transactions/holdings/asaOptOut';
import { explainFailure } from '@/services/transactions/explainFailure';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import type { Authorise, AuthorisedTask } from '@/components/signing/task/useAuthorisedTask';

interface RemovalOptions {
  assetName: string;
  holding?: SourceBalance;
  address: string;
  authorise: Authorise;
  reload: () => Promise<void>;
  onRemoved: () => void;
}

/**
 * Returns a function that opts the account out of an asset with a balance of zero, or undefined if that isn't
 * possible.
 */
export function useAssetRemoval({
  assetName,
  holding,
  address,
  authorise,
  reload,
  onRemoved,
}: RemovalOptions): (() => Promise<void>) | undefined {
  if (!holding || !address) return undefined;
  const { networkId, balance } = holding;
  const { assetId, assetType, amount } = balance;
  if (assetType !== 'asa' || assetId === 0 || amount !== 0n) return undefined;

  async function remove(): Promise<void> {
    const { valid, error, warning, ...held } = await validateAsaOptOut(address, assetId, networkId);
    if (!valid) {
      showDialog('Cannot Opt Out', error || 'Unable to opt out of this asset');
      return;
    }
    const confirm = () => authorise(createTask(held.amount));
    if (warning) {
      showDialog('Opt Out Warning', warning, [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Continue', style: 'destructive', onPress: confirm },
      ]);
      return;
    }
    showDialog('Remove Asset', `Are you sure you want to remove ${assetName} from your wallet?`, [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Remove', style: 'destructive', onPress: confirm },
    ]);
  }

  const report = (outcome: SendOutcome): void =>
    showOutcome(outcome, {
      subject: 'removal',
      success: { title: 'Success', message: `Successfully removed ${assetName} from your wallet` },
      needsConfirmation: true,
      onSent: outcome.status === 'confirmed' ? onRemoved : undefined,
      onFinished: report,
    });

  const createTask = (approvedAmount?: bigint): AuthorisedTask<SendOutcome> => ({
    title: 'Confirm Asset Removal',
    message: `Authenticate to remove ${assetName} from your wallet`,
    async run(pin, callbacks) {
      const outcome = await submitAsaOptOut(
        assetId,
        address,
        networkId,
        pin,
        approvedAmount,
        callbacks,
      );
      await reload();
      return outcome;
    },
    onDone: report,
    onFailed(error) {
      if (error instanceof HoldingGrewError) void remove();
      else showDialog('Error', `Failed to opt out: ${explainFailure(error)}`);
    },
  });

  return remove;
}
