import { createHash } from 'node:crypto';
import { Reply } from '../http/routes.ts';
import type { Request, Routes } from '../http/routes.ts';
import { png } from './png.ts';

/** Pictures for tokens, avatars and NFTs: any name has one, and always the same. */
export const pictureRoutes = (): Routes => ({
  'GET /pictures/:name': (request) => picture(request, request.params.name!),
  'GET /ipfs/:id': (request) => picture(request, request.params.id!),
  'GET /ipfs/:id/:name': (request) => picture(request, request.params.id! + request.params.name!),
});

/** The address of a picture of our own, given as "/pictures/…"; any other address as it is. */
export const pictureUrl = (request: Request, address: string | undefined): string | undefined =>
  address?.startsWith('/') ? `http://${request.headers.host}${address}` : address;

function picture({ query }: Request, name: string): Reply {
  const size = query.get('avatar') === 'full' ? 512 : 128;
  return new Reply(200, png(size, pattern(name)), {
    'Content-Type': 'image/png',
    'Cache-Control': 'max-age=86400',
  });
}

/** Three discs over a slanting blend of two neighbouring hues. */
function pattern(name: string) {
  const seed = [...createHash('sha256').update(name).digest()].map((byte) => byte / 256);
  const hue = seed[0]! * 360;
  const discs = [1, 4, 7].map((at, i) => ({
    x: seed[at]!,
    y: seed[at + 1]!,
    radius: 0.15 + 0.25 * seed[at + 2]!,
    hue: hue + 60 * i,
  }));
  return (x: number, y: number) => {
    const disc = discs.find((disc) => Math.hypot(x - disc.x, y - disc.y) < disc.radius);
    return disc ? colour(disc.hue, 0.62) : colour(hue + 50 * (x + y), 0.3 + 0.15 * y);
  };
}

function colour(hue: number, lightness: number) {
  const channel = (offset: number) => {
    const k = (offset + hue / 30) % 12;
    const spread = 0.65 * Math.min(lightness, 1 - lightness);
    return Math.round(255 * (lightness - spread * Math.max(-1, Math.min(k - 3, 9 - k, 1))));
  };
  return [channel(0), channel(8), channel(4)] as const;
}
