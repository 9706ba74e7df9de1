import { useNavigation, usePreventRemove } from '@react-navigation/native';
import { useEffect } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';

let phrasesAtRisk = 0;

/** Whether there is a new recovery phrase on any screen, also of another tab. A restart of the app would lose it. */
export const isPhraseAtRisk = (): boolean => phrasesAtRisk > 0;

/**
 * Asks for confirmation before the user leaves a screen with a new recovery phrase. If the screen has an earlier step,
 * going back calls `returnToStep` instead of closing the screen.
 */
export function useConfirmPhraseLoss(isAtRisk: boolean, returnToStep?: () => void): void {
  const navigation = useNavigation();

  useEffect(() => {
    if (!isAtRisk) return;
    phrasesAtRisk += 1;
    return () => void (phrasesAtRisk -= 1);
  }, [isAtRisk]);

  usePreventRemove(isAtRisk, ({ data: { action } }) => {
    const leave = () => navigation.dispatch(action);
    // The security setup resets the navigation when it has stored the account
    if (action.type === 'RESET') return leave();
    if (!navigation.isFocused()) return; // navigation from another tab must not close this screen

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
