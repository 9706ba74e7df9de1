import { useState } from 'react';

import { optInCostText } from '@/components/assets/optInCost';
import { showOutcome } from '@/components/signing/outcome/showOutcome';
import { showDialog } from '@/platform/dialogs/dialogs';
import { getNetworkDisplayName } from '@/services/network/networks';
import type { MappedToken } from '@/services/network/types';
import { submitAsaOptIn, validateAsaOptIn } from '@/services/transactions/holdings/asaOptIn';
import { explainFailure } from '@/services/transactions/explainFailure';
import type { Authorise } from '@/components/signing/task/useAuthorisedTask';

interface OptInOptions {
  address: string;
  authorise: Authorise;
  reload: () => Promise<void>;
}

/** Opts the account into an asset's twin, on the twin's network. */
export function useTwinOptIn({ address, authorise, reload }: OptInOptions) {
  const [pendingTwin, setPendingTwin] = useState<MappedToken>();

  async function optIn(twin: MappedToken): Promise<void> {
    const { assetId, networkId, symbol } = twin;
    setPendingTwin(twin);
    const { valid, error, mbrCost } = await validateAsaOptIn(address, assetId, networkId);
    setPendingTwin(undefined);
    if (!valid) {
      showDialog('Cannot Opt In', error || 'Unable to opt in to this asset');
      return;
    }
    const asset = `${symbol} on ${getNetworkDisplayName(networkId)}`;
    authorise({
      title: 'Authorize Asset Opt-In',
      message: `Authenticate to opt into ${asset}`,
      details: optInCostText(networkId, mbrCost),
      async run(pin, callbacks) {
        const outcome = await submitAsaOptIn(assetId, address, networkId, pin, callbacks);
        await reload();
        return outcome;
      },
      onDone: (outcome) =>
        showOutcome(outcome, {
          subject: 'opt-in',
          success: { title: 'Success', message: `Successfully opted into ${asset}` },
          needsConfirmation: true,
        }),
      onFailed: (error) => showDialog('Error', `Failed to opt in: ${explainFailure(error)}`),
    });
  }

  return { optIn, pendingTwin };
}
