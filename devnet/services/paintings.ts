/*
 * Paints pictures as functions from a point to a colour, without image files. `landscape` and
 * `logo` do the work that depends on the name once, and return a painter to be called for each
 * pixel. Painters stack layers with `blend`, and `inside` gives the share of each layer, which
 * smooths the edges. Here y grows downwards.
 */
import { createHash } from 'node:crypto';
import type { Colour, Painter } from './png.ts';

/**
 * A SHA-256 digest gives 32 numbers from 0 to just below 1. A byte of 128 becomes 0.5.
 */
const seedOf = (name: string) =>
  [...createHash('sha256').update(name).digest()].map((byte) => byte / 256);

/** Draws a sun over three hills. The name determines colours and shapes. */
export function landscape(name: string): Painter {
  const seed = seedOf(name);
  const hue = seed[0]! * 360;
  // The centre is at least 0.25 from the left, right and top, and the radius stays below 0.2, so
  // these edges never cut the sun.
  const sun = { x: 0.25 + 0.5 * seed[1]!, y: 0.25 + 0.2 * seed[2]!, radius: 0.1 + 0.1 * seed[3]! };
  const sky = [colour(hue + 50, 0.5), colour(hue, 0.75)] as const;
  const sunlight = colour(hue - 30, 0.9);
  // Each further hill is lower and darker: base heights are 0.56, 0.70 and 0.84, and lightness is
  // 0.45, 0.33 and 0.21. They are painted in this order, so later hills cover earlier ones.
  const hills = [0, 1, 2].map((i) => ({
    colour: colour(hue + 40 + 20 * i, 0.45 - 0.12 * i),
    top: (x: number) =>
      0.56 + 0.14 * i + 0.06 * Math.sin((3 + 5 * seed[4 + i]!) * x + 7 * seed[8 + i]!),
  }));
  return (x, y, inside) => {
    // The gradient ends at y = 0.6. Without the limit, `blend` would go beyond the second colour
    // below that.
    let point = blend(...sky, Math.min(1, y / 0.6));
    point = blend(point, sunlight, inside(sun.radius - Math.hypot(x - sun.x, y - sun.y)));
    for (const hill of hills) point = blend(point, hill.colour, inside(y - hill.top(x)));
    return point;
  };
}

/** Each line is a list of x and y coordinates from 0 to 100. */
// prettier-ignore
const logos: Record<string, [hue: number, ...lines: number[][]]> = {
  algo: [165, [32, 70, 50, 29, 68, 70], [40, 57, 60, 57]],
  usdc: [212, [62, 35, 44, 35, 38, 42, 44, 50, 56, 50, 62, 58, 56, 65, 38, 65], [50, 26, 50, 35], [50, 65, 50, 74]],
  eth: [245, [50, 24, 68, 52, 50, 76, 32, 52, 50, 24], [32, 52, 68, 52]],
  unit: [25, [35, 31, 35, 60, 43, 69, 57, 69, 65, 60, 65, 31]],
  stardust: [320, [50, 25, 57, 43, 75, 50, 57, 57, 50, 75, 43, 57, 25, 50, 43, 43, 50, 25]],
};
const hexagon = [50, 27, 70, 38, 70, 62, 50, 73, 30, 62, 30, 38, 50, 27];

/** Draws a token's logo, or a hexagon for tokens without one. */
export function logo(name: string): Painter {
  const [hue, ...lines] = logos[name] ?? [seedOf(name)[0]! * 360, hexagon];
  // Neighbouring strokes share a point, hence steps of 2 and slices of 4. The hexagon's 14 numbers
  // give 6 strokes, and it closes because its last point repeats the first.
  const strokes = lines.flatMap((line) =>
    Array.from({ length: line.length / 2 - 1 }, (_, i) => line.slice(2 * i, 2 * i + 4)),
  );
  return (x, y, inside) => {
    const nearest = Math.min(...strokes.map((stroke) => distance(100 * x, 100 * y, stroke)));
    return blend(
      colour(hue, 0.52 - 0.08 * (x + y)),
      [255, 255, 255],
      inside(0.035 - nearest / 100),
    );
  };
}

function distance(x: number, y: number, [ax = 0, ay = 0, bx = 0, by = 0]: number[]): number {
  const [dx, dy] = [bx - ax, by - ay];
  // The nearest point's position along the stroke, kept between its ends. From (0, 0) to (10, 0),
  // the point (15, 0) gives 1.5, limited to 1, so the distance is 5. Equal ends would give 0 / 0,
  // so a line must not repeat a point directly.
  const along = Math.max(0, Math.min(1, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy)));
  return Math.hypot(x - ax - along * dx, y - ay - along * dy);
}

const blend = (under: Colour, over: Colour, share: number): Colour => [
  under[0] + (over[0] - under[0]) * share,
  under[1] + (over[1] - under[1]) * share,
  under[2] + (over[2] - under[2]) * share,
];

/**
 * Converts HSL with a fixed saturation of 0.65. Hue 0 with lightness 0.5 gives [210, 45, 45]. Hues
 * above 360 wrap around.
 */
function colour(hue: number, lightness: number) {
  const channel = (offset: number) => {
    const k = (offset + hue / 30) % 12;
    const spread = 0.65 * Math.min(lightness, 1 - lightness);
    return Math.round(255 * (lightness - spread * Math.max(-1, Math.min(k - 3, 9 - k, 1))));
  };
  return [channel(0), channel(8), channel(4)] as const;
}
