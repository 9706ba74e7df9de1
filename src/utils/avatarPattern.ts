/** A generated avatar (identicon) for addresses without a picture: the same address always gets the same one. */

export type Shape =
  | { kind: 'circle'; color: string; x: number; y: number; radius: number }
  | { kind: 'square'; color: string; x: number; y: number; side: number }
  | { kind: 'triangle'; color: string; points: string };

const DEFAULT_TEXT = 'default';

/** Replaces every character that isn't a hexadecimal digit by 0. */
function toHexDigits(text: string | undefined, length: number): string {
  const digits = (text || DEFAULT_TEXT).toLowerCase().replace(/[^0-9a-f]/g, '0');
  return digits.padEnd(length, '0').slice(0, length);
}

export function generateColors(text?: string): [string, string, string] {
  const digits = toHexDigits(text, 24);
  const color = (group: number) => {
    const value = Number.parseInt(digits.slice(8 * group, 8 * group + 8), 16);
    return `hsl(${value % 360}, ${65 + (value % 25)}%, ${45 + (value % 20)}%)`;
  };
  return [color(0), color(1), color(2)];
}

const hsl = /^hsl\(\s*-?[\d.]+,\s*-?[\d.]+%,\s*(-?[\d.]+)%\s*\)$/i;

export function getReadableTextColor(color: string): string {
  return Number(hsl.exec(color)?.[1]) >= 58 ? '#111827' : '#FFFFFF';
}

/** Six shapes on a grid of four by four; some may cover each other. */
export function generatePattern(text: string | undefined, size: number): Shape[] {
  const colors = generateColors(text);
  const cell = size / 4;
  const width = size / 8;
  return Array.from(toHexDigits(text, 6), (character): Shape => {
    const digit = Number.parseInt(character, 16);
    const x = (digit % 4) * cell;
    const y = Math.floor(digit / 4) * cell;
    const kind = digit % 3;
    const color = colors[kind]!;
    if (kind === 0) {
      return { kind: 'circle', color, x: x + width, y: y + width, radius: width / 2 };
    }
    if (kind === 1) return { kind: 'square', color, x, y, side: width };
    const corners = [
      [x, y + width],
      [x + width / 2, y],
      [x + width, y + width],
    ];
    return { kind: 'triangle', color, points: corners.map((corner) => corner.join(',')).join(' ') };
  });
}
