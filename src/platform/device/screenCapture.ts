import {
  allowScreenCaptureAsync,
  disableAppSwitcherProtectionAsync,
  enableAppSwitcherProtectionAsync,
  preventScreenCaptureAsync,
} from 'expo-screen-capture';
import { Platform } from 'react-native';

const logFailure = (error: unknown) =>
  console.warn('Failed to change the screen capture protection:', error);

const owners = new Set<string>();

/**
 * Keeps the app out of screenshots, recordings and the app switcher until every owner has allowed them again.
 * On Android this does not cover a modal that is open already.
 */
export async function preventScreenCapture(owner: string): Promise<void> {
  owners.add(owner);
  await Promise.all([
    preventScreenCaptureAsync(owner).catch(logFailure),
    updateAppSwitcherProtection(),
  ]);
}

export async function allowScreenCapture(owner: string): Promise<void> {
  owners.delete(owner);
  await Promise.all([
    allowScreenCaptureAsync(owner).catch(logFailure),
    updateAppSwitcherProtection(),
  ]);
}

/** iOS needs a separate protection for the app switcher. With half the blur, large words would still be readable. */
async function updateAppSwitcherProtection(): Promise<void> {
  if (Platform.OS !== 'ios') return;
  await (
    owners.size > 0 ? enableAppSwitcherProtectionAsync(1) : disableAppSwitcherProtectionAsync()
  ).catch(logFailure);
}
