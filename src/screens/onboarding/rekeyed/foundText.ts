import type { AuthAccountDiscoveryResult } from '@/services/accounts/discovery/discoveredAccounts';

/** The title and the text of the dialog after a search. */
export function describeFound({
  totalFound,
  zunAccounts,
  algorandAccounts,
  errors,
}: AuthAccountDiscoveryResult): [title: string, text: string] {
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
  const summary = `Found ${totalFound} rekeyed account${totalFound === 1 ? '' : 's'}`;
  return ['Rekeyed Accounts Found', summary + places + incompleteNote];
}
