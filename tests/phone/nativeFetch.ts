import { Platform } from 'react-native';
import { createNativeFetch } from '../support/nativeFetch';

const { modules, SharedObject } = globalThis.expo;
modules.ExpoFetchModule = createNativeFetch(Platform.OS, SharedObject);
// eslint-disable-next-line @typescript-eslint/no-require-imports -- it looks for the native module while loading
globalThis.fetch = require('expo/fetch').fetch;
