import { readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';

/**
 * Completes a built page for its first paint. The icon font is declared in the page itself, under
 * the id where expo-font looks for fonts that are already there: icons are drawn at once, without a
 * moment of empty boxes. And a dark system does not start with a white flash.
 */
export function finishPage(folder) {
  const font = readdirSync(folder, { recursive: true }).find((file) =>
    /Ionicons\.\w+\.ttf$/.test(file),
  );
  if (!font) throw new Error('The build holds no icon font');
  const url = '/' + relative(folder, join(folder, font)).split(sep).join('/');
  const head = `
    <meta name="color-scheme" content="light dark" />
    <link rel="preload" href="${url}" as="font" type="font/ttf" crossorigin />
    <style id="expo-generated-fonts">@font-face{font-family:"ionicons";src:url("${url}")}</style>
    <style>
      html { background: #F5F5F7 }
      @media (prefers-color-scheme: dark) { html { background: #0A0A0F } }
    </style>
  </head>`;
  const page = join(folder, 'index.html');
  writeFileSync(page, readFileSync(page, 'utf8').replace('</head>', head));
}
