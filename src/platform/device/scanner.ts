export { CameraView, useCameraPermissions } from 'expo-camera';

/** Phones read codes by themselves. */
export function prepareScanner(): void {}
