export { readBodyUpTo as readBody } from './readBodyUpTo';
