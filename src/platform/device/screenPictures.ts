import {
  allowScreenCaptureAsync,
  disableAppSwitcherProtectionAsync,
  enableAppSwitcherProtectionAsync,
  preventScreenCaptureAsync,
} from 'expo-screen-capture';
import { Platform } from 'react-native';

const complain = (error: unknown) => console.warn('Failed to decide on screen pictures:', error);

const owners = new Set<string>();

/**
 * Keeps the window out of screenshots, recordings and the app switcher until all who asked allow it again.
 * On Android a modal that was open before is not kept out.
 */
export async function preventScreenCapture(owner: string): Promise<void> {
  owners.add(owner);
  await Promise.all([preventScreenCaptureAsync(owner).catch(complain), coverInAppSwitcher()]);
}

export async function allowScreenCapture(owner: string): Promise<void> {
  owners.delete(owner);
  await Promise.all([allowScreenCaptureAsync(owner).catch(complain), coverInAppSwitcher()]);
}

/** On an iPhone the switcher's picture is another matter than a screenshot. At half the blur large words are legible. */
async function coverInAppSwitcher(): Promise<void> {
  if (Platform.OS !== 'ios') return;
  await (
    owners.size > 0 ? enableAppSwitcherProtectionAsync(1) : disableAppSwitcherProtectionAsync()
  ).catch(complain);
}
