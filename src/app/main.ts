import '@/platform/runtime/polyfills';
import { debugLogger } from '@/utils/debugLog';
import { App } from './App';
import { compose } from './compose';

/** Starts the services and returns the root component. */
export function main() {
  debugLogger.interceptConsole();
  compose();
  return App;
}
