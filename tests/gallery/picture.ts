/** An NFT's picture as a data URI, so that no request is needed. */
const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="800">
  <defs>
    <linearGradient id="sky" x1="0" y1="0" x2="0" y2="1">
      <stop offset="0" stop-color="#3B1D60"/><stop offset=".55" stop-color="#D4527A"/>
      <stop offset="1" stop-color="#FFB36B"/>
    </linearGradient>
  </defs>
  <rect width="800" height="800" fill="url(#sky)"/>
  <circle cx="520" cy="330" r="120" fill="#FFE3A8"/>
  <path d="M0 520 Q 200 400 420 520 T 800 480 V800 H0 Z" fill="#7A2E5D"/>
  <path d="M0 640 Q 260 520 480 640 T 800 600 V800 H0 Z" fill="#42194A"/>
</svg>`;

export const picture = `data:image/svg+xml,${encodeURIComponent(svg)}`;
