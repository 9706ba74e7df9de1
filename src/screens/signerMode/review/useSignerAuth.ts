import { useEffect, useState } from 'react';

import { usePinEntry } from '@/components/pin/usePinEntry';
import { askForBiometrics, canAskForBiometrics } from '@/services/keyStore/biometrics';
import { checkPin } from '@/services/keyStore/checkPin';

/** Authentication by PIN or, if enabled, by biometrics. */
export function useSignerAuth(onSuccess: (pin?: string) => void) {
  const [offersBiometrics, setOffersBiometrics] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);

  useEffect(() => {
    void canAskForBiometrics().then(setOffersBiometrics);
  }, []);

  async function promptBiometrics(): Promise<boolean> {
    setProblem(null);
    try {
      return await askForBiometrics('Authenticate to sign transactions');
    } catch (error) {
      setProblem('Biometric authentication failed');
      throw error;
    }
  }

  const entry = usePinEntry({
    check: checkPin,
    onPassed: onSuccess,
    promptBiometrics: offersBiometrics ? promptBiometrics : undefined,
  });
  return { entry, problem };
}
