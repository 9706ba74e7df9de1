/*
 * Leads from a form for the account's name to the backup of a freshly generated phrase, and adds
 * the account when the backup is confirmed. The phrase itself is the switch: while it is empty the
 * form shows. It is held only in this screen's state, so leaving is intercepted until the account
 * has been added.
 */
import { useIsFocused, useNavigation, usePreventRemove } from '@react-navigation/native';
import { useState } from 'react';
import { NFTBackground } from '../../components/NFTBackground';
import { MnemonicBackupFlow } from './MnemonicBackupFlow';
import { NewAccountForm } from './NewAccountForm';
import { generatePhrase } from './generatePhrase';
import { askBeforeLosingPhrase } from './recoveryPhraseQuestions';
import { useNewAccount } from './useNewAccount';
import { useSettingsBeneath } from './useSettingsBeneath';

/** Adds an account with a new key, once its phrase is written down. */
export function CreateAccountScreen() {
  const navigation = useNavigation();
  const [accountName, setAccountName] = useState('');
  const [mnemonic, setMnemonic] = useState('');
  const { stage, addAccount } = useNewAccount();
  useSettingsBeneath();

  // The guard ends with the stage 'added', so that leaving afterwards raises no question.
  usePreventRemove(useIsFocused() && mnemonic !== '' && stage !== 'added', ({ data }) => {
    // While the account is being added, attempts to leave are dropped without a question.
    if (stage === 'adding') return;
    askBeforeLosingPhrase(() => {
      // Clearing the phrase brings back the form, so a GO_BACK needs nothing more. Another action,
      // such as a RESET, is dispatched again to finish what it began.
      setMnemonic('');
      // One step back is the form with the account's name
      if (!['GO_BACK', 'POP'].includes(data.action.type)) navigation.dispatch(data.action);
    });
  });

  return (
    <NFTBackground>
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
          isBusy={stage !== 'waiting'}
          onBackupConfirmed={() => addAccount(mnemonic, accountName.trim())}
        />
      )}
    </NFTBackground>
  );
}
