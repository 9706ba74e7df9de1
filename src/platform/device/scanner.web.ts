import { setZXingModuleOverrides } from 'barcode-detector';
import { Asset } from 'expo-asset';
import decoder from 'zxing-wasm/reader/zxing_reader.wasm';

export { CameraView, useCameraPermissions } from 'expo-camera';

const bundledDecoder = { locateFile: () => Asset.fromModule(decoder).uri };

/** Uses the bundled decoder. By default it would be downloaded from a third party's server. */
export function prepareScanner(): void {
  setZXingModuleOverrides(bundledDecoder);
}
