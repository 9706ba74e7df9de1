import { Reply } from '../http/routes.ts';
import type { Request, Routes } from '../http/routes.ts';
import { mark, pattern } from './paintings.ts';
import { png } from './png.ts';

/** Pictures for tokens, avatars and NFTs: any name has one, and always the same. */
export const pictureRoutes = (): Routes => ({
  'GET /pictures/:name': (request) => picture(request, request.params.name!),
  'GET /marks/:name': ({ params }) => image(png(128, mark(params.name!))),
  'GET /ipfs/:id': (request) => picture(request, request.params.id!),
  'GET /ipfs/:id/:name': (request) => picture(request, request.params.id! + request.params.name!),
});

/** The address of a picture of our own, given as "/pictures/…"; any other address as it is. */
export const pictureUrl = (request: Request, address: string | undefined): string | undefined =>
  address?.startsWith('/') ? `http://${request.headers.host}${address}` : address;

function picture({ query }: Request, name: string): Reply {
  return image(png(query.get('avatar') === 'full' ? 512 : 256, pattern(name)));
}

const image = (content: Buffer) =>
  new Reply(200, content, { 'Content-Type': 'image/png', 'Cache-Control': 'max-age=86400' });
