import { setZXingModuleOverrides } from 'barcode-detector';
import { Asset } from 'expo-asset';
import decoder from 'zxing-wasm/reader/zxing_reader.wasm';

export { CameraView, useCameraPermissions } from 'expo-camera';

const ownDecoder = { locateFile: () => Asset.fromModule(decoder).uri };

/** Without this the camera would fetch the program that reads codes from somebody else's server. */
export function prepareScanner(): void {
  setZXingModuleOverrides(ownDecoder);
}
