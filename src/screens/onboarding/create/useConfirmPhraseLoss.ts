import { useNavigation, usePreventRemove } from '@react-navigation/native';
import { showDialog } from '@/platform/dialogs/dialogs';

/**
 * Asks for confirmation before the user leaves a screen with a new recovery phrase. If the screen has an earlier step,
 * going back calls `returnToStep` instead of closing the screen.
 */
export function useConfirmPhraseLoss(isAtRisk: boolean, returnToStep?: () => void): void {
  const navigation = useNavigation();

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
