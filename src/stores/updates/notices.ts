/*
 * Builds the toasts for the possible ends of an update check or installation. Those with a fixed
 * text are single objects, which lets the store recognise success with `notice ===
 * notices.available`; the two for caught errors are functions that build a new toast from the
 * error.
 */
import type { ToastShowParams } from 'react-native-toast-message';

import { errorMessage } from '@/utils/errors/errorMessage';

/**
 * Limited to what `Toast.show` needs here, so a notice can be passed to it unchanged.
 */
export type Notice = Pick<ToastShowParams, 'type' | 'text1' | 'text2'>;

const notice = (type: string, text1: string, text2: string): Notice => ({ type, text1, text2 });

/**
 * Title and fallback are fixed in advance; the error follows when something fails.
 */
const failure = (title: string, fallback: string) => (error: unknown) =>
  notice('error', title, errorMessage(error, fallback));

/** How a check or an installation can end. */
export const notices = {
  upToDate: notice('info', 'No updates available', 'You are running the latest version'),
  available: notice('success', 'Update available', 'Go to Home to download and install'),
  ready: notice(
    'success',
    'Update ready',
    'Finish what you have begun, then restart the app from Home',
  ),
  withoutId: notice('error', 'Update error', 'Update has no identifier'),
  rejected: notice('error', 'Update rejected', 'This update failed security validation'),
  unverified: notice(
    'error',
    'Validation unavailable',
    'Unable to verify update security. Try again later.',
  ),
  notDownloaded: notice('error', 'Download failed', 'Could not download the update'),
  checkFailed: failure('Update check failed', 'Failed to check for updates'),
  installFailed: failure('Update failed', 'Failed to download/install update'),
};
