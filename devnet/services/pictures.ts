import { Reply } from '../http/routes.ts';
import type { Request, Routes } from '../http/routes.ts';
import { logo, landscape } from './paintings.ts';
import { png } from './png.ts';

/** Generated pictures for tokens, avatars and NFTs. The same name always gets the same picture. */
export const pictureRoutes = (): Routes => ({
  'GET /pictures/:name': (request) => picture(request, request.params.name!),
  'GET /marks/:name': ({ params }) => image(png(128, logo(params.name!))),
  'GET /ipfs/:id': (request) => picture(request, request.params.id!),
  'GET /ipfs/:id/:name': (request) => picture(request, request.params.id! + request.params.name!),
});

/** Makes the path of a generated picture absolute. Other addresses stay the same. */
export const pictureUrl = (request: Request, address: string | undefined): string | undefined =>
  address?.startsWith('/') ? `http://${request.headers.host}${address}` : address;

function picture({ query }: Request, name: string): Reply {
  return image(png(query.get('avatar') === 'full' ? 512 : 256, landscape(name)));
}

const image = (content: Buffer) =>
  new Reply(200, content, { 'Content-Type': 'image/png', 'Cache-Control': 'max-age=86400' });
