import { useNavigation, usePreventRemove } from '@react-navigation/native';
import { showDialog } from '@/platform/dialogs/dialogs';

/**
 * While a fresh recovery phrase is at risk, its screen goes only after a question. A screen with an earlier
 * step gives `returnToStep`, which one step back leads to.
 */
export function useQuestionBeforeLosing(isAtRisk: boolean, returnToStep?: () => void): void {
  const navigation = useNavigation();

  usePreventRemove(isAtRisk, ({ data: { action } }) => {
    const leave = () => navigation.dispatch(action);
    // A finished set-up clears all screens away: the phrase has become an account
    if (action.type === 'RESET') return leave();
    if (!navigation.isFocused()) return; // by coming back from another tab nobody leaves

    const goBack = () => {
      returnToStep?.();
      if (!returnToStep || !['GO_BACK', 'POP'].includes(action.type)) leave();
    };
    showDialog('Warning', 'If you go back now, you will lose this recovery phrase. Are you sure?', [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Go Back', style: 'destructive', onPress: goBack },
    ]);
  });
}
