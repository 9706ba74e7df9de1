import { AccountSecureStorage } from './AccountSecureStorage';
import { pinAttempts } from './pin/PinAttempts';

/** Whether this is the PIN. All screens of the unlocked app share one count of failed attempts. */
export const checkPin = (pin: string): Promise<boolean> =>
  pinAttempts.check(() => AccountSecureStorage.verifyPin(pin));
