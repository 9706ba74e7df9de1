import { HttpError } from '../http/routes.ts';
import type { Request, Routes } from '../http/routes.ts';
import { prefixed } from '../http/prefixed.ts';
import type { NameRecord, World } from '../world.ts';
import { pictureUrl } from './pictures.ts';

/** The Ilumo name service. */
export function ilumoRoutes(world: World): Routes {
  const answer = (records: NameRecord[], request: Request) => ({
    results: records.map((record) => ({
      ...record,
      metadata: {
        ...record.metadata,
        ...(record.metadata.avatar && { avatar: pictureUrl(request, record.metadata.avatar) }),
      },
    })),
  });

  return prefixed('/ilumo', {
    'GET /api/name/:addresses'(request) {
      const asked = request.params.addresses!.split(',');
      const records = [...world.names.values()];
      const found = asked.flatMap(
        (address) => records.find((row) => row.address === address) ?? [],
      );
      if (found.length === 0) throw new HttpError(404, 'No names found');
      return answer(found, request);
    },
    'GET /api/address/:name'(request) {
      const name = request.params.name!.toLowerCase();
      const record = world.names.get(name) ?? world.names.get(`${name}.zun`);
      if (!record) throw new HttpError(404, 'Name not found');
      return answer([record], request);
    },
    'GET /api/search'(request) {
      const pattern = (request.query.get('pattern') ?? '').toLowerCase();
      const found = world.names
        .entries()
        .filter(([name]) => name.includes(pattern))
        .map(([, record]) => record);
      return answer([...found], request);
    },
  });
}
