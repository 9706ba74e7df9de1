import { useEffect, useState } from 'react';

import { usePayer } from '@/components/accounts/usePayer';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import type { SwapRouteParams } from '@/navigation/routes';
import type { AccountRecord } from '@/services/model/types';
import { NetworkId } from '@/services/network/networks';
import { DEFAULT_SLIPPAGE, getStoredSlippage } from '@/services/swap/slippage';
import { initialPair, type TokenPair, findTwinPair } from './tokenPair';

/** What the user has chosen. After a change of the network, no tokens are selected until their twins are found. */
export function useSwapForm(params: SwapRouteParams, active: AccountRecord) {
  const [start] = useState({ ...params, networkId: params.networkId ?? NetworkId.ZUN_MAINNET });
  const [networkId, setNetworkId] = useState<NetworkId>(start.networkId);
  const [pair, setPair] = useState<TokenPair>();
  const [text, setText] = useState('');
  const [slippage, setSlippage] = useState(DEFAULT_SLIPPAGE);
  const begunFrom = networkId === start.networkId ? start : undefined;
  const current = pair?.networkId === networkId ? pair : undefined;
  const [hasChosenToken, setHasChosenToken] = useState(params.assetId !== undefined);
  const [accountId, setAccountId] = useState<string>();
  const isBegun = hasChosenToken || text !== '';
  const account = usePayer(active, isBegun, [accountId, setAccountId]);
  const { address } = account;

  useEffect(() => {
    void getStoredSlippage().then(setSlippage);
  }, []);

  useEffect(() => {
    if (current) return;
    let isCancelled = false;
    const hasTokens = pair?.input || pair?.output;
    void (
      hasTokens
        ? findTwinPair(pair, networkId, address)
        : initialPair(networkId, begunFrom?.assetId)
    ).then((found) => {
      if (isCancelled) return;
      setPair(found);
      if (!found.input) setText('');
    });
    return () => void (isCancelled = true);
  }, [current, pair, networkId, address, begunFrom]);

  const hasFailed = !!current?.isProviderDown && !(current.input && current.output);
  async function loadQuietly(): Promise<void> {
    const found = await initialPair(networkId, begunFrom?.assetId);
    setPair((last) => (last === current ? found : last));
  }
  const hasTokens = !!current?.input || !!current?.output; // they must not change by themselves
  useRegularRetry(hasFailed && !hasTokens ? loadQuietly : undefined);

  return {
    account,
    setAccountId,
    networkId,
    setNetworkId,
    /** The asset that the screen was opened for, as long as its network is selected. */
    begunFrom,
    input: current?.input,
    output: current?.output,
    areTokensLoaded: current !== undefined,
    hasFailed,
    reload: () => setPair(undefined),
    choose({ input = current?.input, output = current?.output }: Omit<TokenPair, 'networkId'>) {
      setHasChosenToken(true);
      setPair({ networkId, input, output });
    },
    text,
    setText,
    slippage,
    setSlippage,
  };
}
