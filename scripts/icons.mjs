// node scripts/icons.mjs: draws the app's icons into assets/
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { findBrowser } from './lib/browser.mjs';
import { root } from './lib/tools.mjs';

const logo = (size) => `
  <g transform="translate(50 50) scale(${size / 100}) translate(-50 -50)" fill="none" stroke="#fff"
     stroke-width="13" stroke-linecap="round" stroke-linejoin="round">
    <path d="M24 25 H76 L30 75 H76" />
  </g>`;
const violet = '#6D3FDB';
const background = (radius) => `<rect width="100" height="100" rx="${radius}" fill="${violet}" />`;

const pictures = {
  icon: { size: 1024, art: background(0) + logo(62) },
  'adaptive-icon': { size: 512, art: logo(42) }, // Android cuts off all but the middle two thirds
  'notification-icon': { size: 96, art: logo(140) }, // Android only uses its shape
  splash: { size: 384, art: background(24) + logo(62) },
  favicon: { size: 64, art: background(22) + logo(68) },
};

const { path, env } = await findBrowser();
const browser = await chromium.launch({ executablePath: path, env: { ...process.env, ...env } });
for (const [name, { size, art }] of Object.entries(pictures)) {
  const page = await browser.newPage({ viewport: { width: size, height: size } });
  await page.setContent(
    `<body style="margin:0"><svg width="${size}" height="${size}" viewBox="0 0 100 100">${art}</svg>`,
  );
  await page.screenshot({ path: join(root, 'assets', `${name}.png`), omitBackground: true });
  await page.close();
}
await browser.close();
