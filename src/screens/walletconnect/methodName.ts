import { DEFAULT_NAMESPACES } from '@/services/walletconnect/config';
import { quoteText } from '@/utils/sanitizeText';

/** A method that a dApp asks for. Any text that the wallet doesn't know is quoted. */
export const methodName = (name: string): string =>
  DEFAULT_NAMESPACES.algorand.methods.includes(name) ? name : quoteText(name);
