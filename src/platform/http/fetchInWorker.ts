// For requests that come in thousands. Phones make all requests away from the screen's thread anyway.
export { fetchText as fetchInWorker } from './fetchText';
