import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';

import type { RouteParamList } from '@/navigation/routes';
import { clearAccountSecret, storeAccountSecret } from '@/services/accountImport/accountSecrets';

/**
 * Opens the security set-up for the account of a phrase. Navigation state can't be wiped, so the phrase
 * waits in memory for as long as the screen that handed it over.
 */
export function usePhraseSetup(source: 'create' | 'mnemonic') {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const held = useRef<string>(undefined);
  useEffect(() => () => clearAccountSecret(held.current), []);

  return (mnemonic: string, accountName = '') => {
    clearAccountSecret(held.current);
    const secretId = (held.current = storeAccountSecret({ mnemonic }));
    navigation.navigate('SecuritySetup', {
      source,
      secretId,
      accountLabel: accountName || undefined,
    });
  };
}
