import { createContext } from 'react';

/**
 * Whether texts are readable here without a surface of their own: on a card, in a sheet, and on all pages that don't show
 * an NFT's picture in full.
 */
export const IsOnSurface = createContext(false);
