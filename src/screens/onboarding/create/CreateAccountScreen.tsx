import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { Screen } from '@/components/ui/layout/Screen';
import { MnemonicBackupFlow } from './MnemonicBackupFlow';
import { NewAccountForm } from './NewAccountForm';
import { generatePhrase } from './generatePhrase';
import { useNewAccount } from './useNewAccount';
import { useConfirmPhraseLoss } from './useConfirmPhraseLoss';
import { useBackToSettings } from '@/screens/onboarding/useBackToSettings';

/** Creates an account with a new key, and adds it once the user has written down its recovery phrase. */
export function CreateAccountScreen() {
  const navigation = useNavigation();
  const [accountName, setAccountName] = useState('');
  const [mnemonic, setMnemonic] = useState('');
  const { isBusy, addAccount } = useNewAccount();
  useBackToSettings();
  // The app may lock while the user writes down the 25 words, which must still be there afterwards
  useSecretScreen(undefined, { keepWhileLocked: true });
  useConfirmPhraseLoss(mnemonic !== '' && !isBusy, () => setMnemonic(''));

  return (
    <Screen>
      {mnemonic === '' ? (
        <NewAccountForm
          accountName={accountName}
          onChangeAccountName={setAccountName}
          onGenerate={() => setMnemonic(generatePhrase())}
          onBack={() => navigation.goBack()}
        />
      ) : (
        <MnemonicBackupFlow
          mnemonic={mnemonic}
          title="Backup New Account"
          subtitle="This is the recovery phrase for your new account. Write it down and store it safely."
          showCopyOption
          onBack={() => navigation.goBack()}
          isBusy={isBusy}
          onBackupConfirmed={() => addAccount(mnemonic, accountName.trim())}
        />
      )}
    </Screen>
  );
}
