import type { Page } from '@playwright/test';
import { callContextMethod } from './reactInternals.ts';

const SIDE = 8;

/** Squares in white, black and red: no colour is readable on all of them. */
function squares(): string {
  const colors = ['#FFF', '#000', '#E02020'];
  const drawn = Array.from({ length: SIDE * SIDE }, (_, i) => {
    const [x, y] = [i % SIDE, Math.floor(i / SIDE)];
    return `<rect x="${x}" y="${y}" width="1" height="1" fill="${colors[(x + y) % 3]}"/>`;
  });
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 ${SIDE} ${SIDE}" shape-rendering="crispEdges">${drawn.join('')}</svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

/** Chooses the NFT that is hardest to read on as the theme, without an overlay, and switches the theme off again. */
export async function prepareHardNftTheme(page: Page) {
  const nft = { contractId: 1, tokenId: '1', imageUrl: squares(), nftName: 'Squares' };
  await callContextMethod(page, 'setNFTTheme', nft);
  await callContextMethod(page, 'setNFTOverlayIntensity', 0);
  await showNftTheme(page, false);
}

export async function showNftTheme(page: Page, isOn: boolean) {
  await callContextMethod(page, 'setNFTThemeEnabled', isOn);
  // The browser doesn't load the pictures of hidden screens
  await page.waitForFunction(() =>
    [...document.images].every(
      (image) => !image.src.startsWith('data:') || image.complete || !image.checkVisibility(),
    ),
  );
}
