// Phones send all requests on a background thread anyway.
export { fetchText as fetchInWorker } from './fetchText';
