import { AccountSecureStorage } from './AccountSecureStorage';
import { pinAttempts } from './pin/PinAttempts';

/** Whether this is the PIN. A wrong one counts, wherever inside the unlocked app it is typed. */
export const checkPin = (pin: string): Promise<boolean> =>
  pinAttempts.check(() => AccountSecureStorage.verifyPin(pin));
