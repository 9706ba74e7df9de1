import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { Screen } from '@/components/ui/layout/Screen';
import { MnemonicBackupFlow } from './MnemonicBackupFlow';
import { NewAccountForm } from './NewAccountForm';
import { generatePhrase } from './generatePhrase';
import { useNewAccount } from './useNewAccount';
import { useQuestionBeforeLosing } from './useQuestionBeforeLosing';
import { useSettingsBeneath } from '@/screens/onboarding/useSettingsBeneath';

/** Adds an account with a new key, once its phrase is written down. */
export function CreateAccountScreen() {
  const navigation = useNavigation();
  const [accountName, setAccountName] = useState('');
  const [mnemonic, setMnemonic] = useState('');
  const { isBusy, addAccount } = useNewAccount();
  useSettingsBeneath();
  // Writing 25 words down may outlast the time after which the app locks
  useSecretScreen(undefined, { outlivesLock: true });
  useQuestionBeforeLosing(mnemonic !== '' && !isBusy, () => setMnemonic(''));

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
