import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';

const complain = (error: unknown) => console.warn('Failed to decide on screen pictures:', error);

/**
 * Keeps the window out of screenshots, recordings and the app switcher until all who asked allow it again.
 * On Android a modal that was open before is not kept out.
 */
export const forbidPictures = (owner: string): Promise<void> =>
  preventScreenCaptureAsync(owner).catch(complain);

export const allowPictures = (owner: string): Promise<void> =>
  allowScreenCaptureAsync(owner).catch(complain);
