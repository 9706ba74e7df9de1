import '@/platform/runtime/polyfills';
import { registerRootComponent } from 'expo';
import { Gallery } from './Gallery';

registerRootComponent(Gallery);
