export { readUpTo as readBody } from './readUpTo';
