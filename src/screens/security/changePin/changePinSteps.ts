export type ChangePinStep = 'current' | 'new' | 'confirm';

interface StepTexts {
  position: string;
  title: string;
  message: string;
  button: string;
  help: string;
}

const help: Record<ChangePinStep, string> = {
  current: 'Enter your current PIN to verify your identity',
  new: 'Choose a secure 6-digit PIN that you can remember',
  confirm: 'Make sure both PINs match exactly',
};

const changeTexts: Record<ChangePinStep, StepTexts> = {
  current: {
    position: '1 of 3',
    title: 'Enter Current PIN',
    message: 'Please enter your current 6-digit PIN',
    button: 'Next',
    help: help.current,
  },
  new: {
    position: '2 of 3',
    title: 'Enter New PIN',
    message: 'Choose a new 6-digit PIN for your wallet',
    button: 'Next',
    help: help.new,
  },
  confirm: {
    position: '3 of 3',
    title: 'Confirm New PIN',
    message: 'Re-enter your new PIN to confirm',
    button: 'Change PIN',
    help: help.confirm,
  },
};

const firstPinTexts: Record<Exclude<ChangePinStep, 'current'>, StepTexts> = {
  new: {
    position: '1 of 2',
    title: 'Create PIN',
    message: 'Choose a 6-digit PIN to secure your wallet',
    button: 'Next',
    help: help.new,
  },
  confirm: {
    position: '2 of 2',
    title: 'Confirm PIN',
    message: 'Re-enter your PIN to confirm',
    button: 'Set PIN',
    help: help.confirm,
  },
};

/** The first PIN is set without the step for the current PIN. */
export const stepTexts = (step: ChangePinStep, isFirstPin: boolean): StepTexts =>
  isFirstPin && step !== 'current' ? firstPinTexts[step] : changeTexts[step];
