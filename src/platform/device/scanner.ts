export { CameraView, useCameraPermissions } from 'expo-camera';

/** Phones decode QR codes natively. */
export function prepareScanner(): void {}
