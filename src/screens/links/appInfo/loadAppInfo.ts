import type { AppInfoRouteParams } from '@/services/deeplink/types';
import { NetworkService } from '@/services/network/NetworkService';
import {
  type ApplicationInfo,
  asText,
  readApplication,
  readBox,
  readLocalState,
} from '@/services/network/node/applications';
import { explainFailure } from '@/services/transactions/explainFailure';
import { isRequestFailure } from '@/utils/errors/RequestFailure';
import { decodeBase64Url } from '@/utils/uris/base64Url';

type Value = string | bigint;

/** A value of the application's storage, or the reason why there is none. */
export type Reading = { value: Value; problem?: undefined } | { problem: string };

export interface AppInfo {
  application: ApplicationInfo;
  box?: Reading;
  global?: Reading;
  local?: Reading;
}

const describeError = (error: unknown) => (error instanceof Error ? explainFailure(error) : '');

const toReading = (value: Value | undefined, problem: string): Reading =>
  value === undefined ? { problem } : { value };

/** Returns an error as the problem, so that the other values are still shown. */
async function readValue(
  key: string | undefined,
  read: (name: Uint8Array) => Reading | Promise<Reading>,
): Promise<Reading | undefined> {
  if (!key) return undefined;
  try {
    return await read(decodeBase64Url(key));
  } catch (error) {
    return { problem: `Error: ${describeError(error) || 'Unknown'}` };
  }
}

interface LoadFailure {
  error: string;
  /** The network has not answered. */
  isLost: boolean;
}

/** Never rejects. */
export async function loadAppInfo(link: AppInfoRouteParams): Promise<AppInfo | LoadFailure> {
  const { appId, queryParams: query } = link;
  const { algorandaddress: address } = query;
  const network = NetworkService.getInstance(link.networkId).pinned();
  try {
    const application = await readApplication(network, appId);
    const [box, global, local] = await Promise.all([
      readValue(query.box, async (name) => ({ value: await readBox(network, appId, name) })),
      readValue(query.global, (name) =>
        toReading(application.globalState.get(asText(name)), 'Not found'),
      ),
      address === undefined
        ? undefined
        : readValue(query.local, async (name) => {
            const state = await readLocalState(network, appId, address);
            if (!state) return { problem: 'Account has not opted into this app' };
            return toReading(state.get(asText(name)), 'Key not found in local state');
          }),
    ]);
    return { application, box, global, local };
  } catch (error) {
    return {
      error: describeError(error) || 'Failed to load application info',
      isLost: isRequestFailure(error),
    };
  }
}
