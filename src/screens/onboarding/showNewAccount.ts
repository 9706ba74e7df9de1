import type { NavigationProp, ParamListBase } from '@react-navigation/native';

import { useWalletStore } from '@/stores/walletStore';
import { isPhraseAtRisk } from './create/useConfirmPhraseLoss';

/** Selects an account that was just added. If that fails, the user can select it at any time. */
export const selectNewAccount = (id: string): Promise<void> =>
  useWalletStore
    .getState()
    .setActiveAccount(id)
    .catch((error) => console.error('Failed to activate the new account:', error));

/**
 * Closes everything that is open, also in other tabs: the form for a new account is reached from any of them. Only the
 * form is closed while there is a new recovery phrase on another screen, as it would be lost. Does nothing if the user has left
 * the form while the account was added.
 */
export function openHome(
  from: Pick<
    NavigationProp<ParamListBase>,
    'getParent' | 'reset' | 'goBack' | 'navigate' | 'isFocused'
  >,
): void {
  if (!from.isFocused()) return;
  let root = from;
  for (let parent; (parent = root.getParent()); root = parent);
  if (isPhraseAtRisk()) {
    from.goBack();
    return root.navigate('Main', { screen: 'Home' }, { pop: true });
  }
  root.reset({ index: 0, routes: [{ name: 'Main', params: { screen: 'Home' } }] });
}
