import './src/platform/polyfills';
import { registerRootComponent } from 'expo';
import { App } from './src/app/App';
import { compose } from './src/app/compose';

compose();
registerRootComponent(App);
