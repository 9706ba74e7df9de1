import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';

import type { RouteParamList } from '@/navigation/routes';
import { clearAccountSecret, storeAccountSecret } from '@/services/accountImport/accountSecrets';

/**
 * Opens the security setup for the account of a recovery phrase. The phrase isn't a route parameter, because navigation
 * state can't be wiped. Instead it is kept in memory until the calling screen closes.
 */
export function usePhraseSetup(source: 'create' | 'mnemonic') {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const storedSecretId = useRef<string>(undefined);
  useEffect(() => () => clearAccountSecret(storedSecretId.current), []);

  return (mnemonic: string, accountName = '') => {
    clearAccountSecret(storedSecretId.current);
    const secretId = (storedSecretId.current = storeAccountSecret({ mnemonic }));
    navigation.navigate('SecuritySetup', {
      source,
      secretId,
      accountLabel: accountName || undefined,
    });
  };
}
