import './src/platform/runtime/polyfills';
import { registerRootComponent } from 'expo';
import { App } from './src/app/App';
import { compose } from './src/app/compose';
import { debugLogger } from './src/utils/debugLog';

debugLogger.interceptConsole();
compose();
registerRootComponent(App);
