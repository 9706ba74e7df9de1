import { readFileSync, readdirSync, utimesSync, writeFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';

/**
 * Improves the first paint of a built page: preloads the icon font, declared under the id where expo-font looks for
 * loaded fonts, and sets the background colour, so that dark mode does not start with a white flash. The page gets the
 * time when the build began, as it may lack what was saved later (see `isUpToDate`).
 */
export function finishPage(folder, startedAt) {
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
  utimesSync(page, startedAt, startedAt);
}
