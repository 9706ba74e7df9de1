/*
 * Searches for accounts rekeyed to the given Ledger accounts and keeps the result, the selection
 * and the previewed account as state. `start` clears the last result, awaits the discovery
 * service, fills all three and then opens a dialog. What is already in the wallet isn't stored
 * with them: each render compares the addresses with the current accounts, so an import shows
 * without a new search.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { authAccountDiscoveryService } from '@/services/accounts/discovery/AuthAccountDiscoveryService';
import type { AuthAccountDiscoveryResult } from '@/services/accounts/discovery/discoveredAccounts';
import { NetworkId } from '@/services/network/networks';
import { useAccounts } from '@/stores/walletStore';
import { type FoundAccount, sortFoundAccounts } from './foundAccounts';
import { describeFound } from './foundText';

/** Searches for rekeyed accounts when the view opens, and again whenever `start` is called. */
export function useAuthAccountSearch(ledgerAccounts: readonly { address: string }[]) {
  const [result, setResult] = useState<AuthAccountDiscoveryResult>();
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());
  const [previewed, setPreviewed] = useState<FoundAccount>();
  const [isLoading, setLoading] = useState(false);
  // Tells a search that outlives the view to end quietly, so that its dialog doesn't open over
  // another screen.
  const isOpen = useRef(false);
  const known = useAccounts();
  const isKnown = (address: string) => known.some((account) => account.address === address);

  const start = async () => {
    if (ledgerAccounts.length === 0) {
      showDialog('No Ledger Accounts', 'No Ledger accounts found to search for auth accounts.');
      return;
    }
    setLoading(true);
    setResult(undefined);
    try {
      const found = await authAccountDiscoveryService.discoverAuthAccounts({
        ledgerAddresses: ledgerAccounts.map(({ address }) => address),
        networks: [NetworkId.ZUN_MAINNET, NetworkId.ALGORAND_MAINNET],
        includeExisting: false,
      });
      // The `finally` block still runs after this return.
      if (!isOpen.current) return;
      setResult(found);
      const accounts = sortFoundAccounts(found.authAccounts, found.searchedNetworks);
      // Only accounts found on all searched networks are selected in advance. One that is missing
      // on a network has to be checked by the user, because another key signs for it there.
      const own = accounts.filter(({ otherKeyNetworks }) => otherKeyNetworks.length === 0);
      setSelected(new Set(own.map(({ address }) => address)));
      // The first after sorting, or undefined if nothing was found, which also clears the preview
      // of an earlier search.
      setPreviewed(accounts[0]);
      showDialog(...describeFound(found));
    } catch (error) {
      if (!isOpen.current) return;
      console.error('Failed to search for auth accounts:', error);
      // False for a thrown value that isn't an Error, so that the general text below is used
      // instead.
      const message = error instanceof Error && error.message;
      showDialog('Discovery Failed', message || 'Failed to search for auth accounts.', [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Try Again', onPress: start },
      ]);
    } finally {
      setLoading(false);
    }
  };

  // `start` is a new function on each render. As an effect event it can be left out of the
  // dependencies, so the effect doesn't search again whenever the view renders.
  const startOnOpen = useEffectEvent(start);
  useEffect(() => {
    isOpen.current = true;
    void startOnOpen();
    return () => {
      isOpen.current = false;
    };
  }, []);

  return {
    start,
    isLoading,
    /** The result of the last search. Undefined during a search. */
    result,
    /** The accounts found, each compared with the current wallet. */
    accounts: (result ? sortFoundAccounts(result.authAccounts, result.searchedNetworks) : []).map(
      (account) => ({
        ...account,
        existsInWallet: isKnown(account.address),
      }),
    ),
    /** Addresses, because an account that was found on both networks is selected as one. */
    selected: new Set([...selected].filter((address) => !isKnown(address))),
    previewed: previewed && { ...previewed, existsInWallet: isKnown(previewed.address) },
    preview: setPreviewed,
    toggle({ address }: FoundAccount) {
      // A copy, because React compares state by reference and wouldn't render again for the same
      // set.
      const next = new Set(selected);
      // `delete` returns false if the address wasn't selected, so a single call removes it or
      // tells that it must be added. With A selected, toggling A leaves nothing, and toggling B
      // leaves A and B.
      if (!next.delete(address)) next.add(address);
      setSelected(next);
    },
  };
}
