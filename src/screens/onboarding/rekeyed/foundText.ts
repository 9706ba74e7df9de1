import type { AuthAccountDiscoveryResult } from '@/services/accounts/discovery/discoveredAccounts';

/** An account that was found on several networks counts once, as it is imported once. */
export function countFound({ authAccounts }: AuthAccountDiscoveryResult): string {
  const count = new Set(authAccounts.map(({ address }) => address)).size;
  return `Found ${count} rekeyed account${count === 1 ? '' : 's'}`;
}

/** The title and the text of the dialog after a search. */
export function describeFound(result: AuthAccountDiscoveryResult): [title: string, text: string] {
  const { totalFound, zunAccounts, algorandAccounts, errors } = result;
  const incompleteNote = errors ? '\n\nSome networks could not be searched completely.' : '';
  if (totalFound === 0) {
    const text =
      'No accounts were found that are rekeyed to your Ledger accounts on Zun or Algorand networks.';
    return ['No Rekeyed Accounts Found', text + incompleteNote];
  }
  const onZun = zunAccounts.length;
  const onAlgorand = algorandAccounts.length;
  let places = onZun > 0 ? ' on Zun Network' : ' on Algorand Network';
  if (onZun > 0 && onAlgorand > 0) {
    places = `:\n• ${onZun} on Zun Network\n• ${onAlgorand} on Algorand Network`;
  }
  return ['Rekeyed Accounts Found', countFound(result) + places + incompleteNote];
}
