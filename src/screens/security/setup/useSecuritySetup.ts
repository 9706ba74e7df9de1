import { useRef, useState } from 'react';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { clearAccountSecrets, getAccountSecret } from '@/services/accountImport/accountSecrets';
import { importScannedAccounts } from '@/services/accountImport/importScanned';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { PIN_LENGTH } from '@/services/keyStore/pin/pin';
import { useAuth } from '@/stores/auth/AuthProvider';
import { errorMessage } from '@/utils/errors/errorMessage';
import type { SecuritySetupParams } from '@/navigation/routes';

export function useSecuritySetup(params: SecuritySetupParams, onDone: () => void) {
  const { source = 'create', secretId, accounts, accountLabel } = params;
  const { setupPin, enableBiometrics } = useAuth();
  const [pin, setPin] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [accountName, setAccountName] = useState(accountLabel ?? '');
  const [wantsBiometrics, setWantsBiometrics] = useState(false);
  const [status, setStatus] = useState<string>();
  const { run } = useOneAtATime();
  const storedPin = useRef<string>(undefined);

  /** If an earlier attempt has failed after this step, its PIN already protects the keys, and is changed. */
  const storePin = async () => {
    if (!storedPin.current) await setupPin(pin);
    else if (storedPin.current !== pin)
      await AccountSecureStorage.changePin(storedPin.current, pin);
    storedPin.current = pin;
  };

  const addAccounts = async (mnemonic?: string) => {
    if (mnemonic) {
      setStatus('Creating wallet...');
      await MultiAccountWalletService.importStandardAccount({
        type: 'standard',
        mnemonic,
        label: accountName.trim(),
        defaultLabel: 'Main Account',
      });
    } else if ((source === 'qr' || source === 'watch') && accounts) {
      setStatus(source === 'qr' ? 'Importing accounts...' : 'Adding watch account...');
      const { imported, failures } = await importScannedAccounts(accounts);
      // Not wiped earlier, because the user can go back to the preview and return
      clearAccountSecrets(accounts.map((account) => account.secretId));
      if (failures.length > 0) {
        showDialog(
          'Import Warning',
          `${imported} accounts imported successfully. ${failures.length} accounts failed to import.`,
        );
      }
    } else if (source === 'ledger') {
      setStatus('Saving security preferences...');
    }
  };

  const complete = async () => {
    if (pin.length !== PIN_LENGTH) return showDialog('Error', 'PIN must be 6 digits');
    if (pin !== confirmation) {
      setConfirmation(''); // the digits are hidden, so the user can't find the wrong one
      return showDialog('Error', 'PINs do not match');
    }

    try {
      // Read first, because the phrase is wiped if the user leaves the screens in the meantime
      const mnemonic = secretId && getAccountSecret(secretId)?.mnemonic;
      if (secretId && !mnemonic) throw new Error('Secure account data unavailable for import');
      setStatus('Setting up PIN...');
      await storePin();
      setStatus('Configuring security...');
      await enableBiometrics(wantsBiometrics);
      await addAccounts(mnemonic);
      setStatus('Finalizing...');
      onDone();
    } catch (error) {
      showDialog('Error', `Failed to setup wallet security: ${errorMessage(error)}`);
    } finally {
      setStatus(undefined);
    }
  };

  return {
    source,
    pin,
    setPin,
    confirmation,
    setConfirmation,
    accountName,
    setAccountName,
    wantsBiometrics,
    setWantsBiometrics,
    /** The running step, as a text for the user. Undefined while the form can be edited. */
    status,
    complete: () => run(complete),
  };
}
