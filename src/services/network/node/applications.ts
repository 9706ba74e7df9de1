import { bytesToHex } from '@noble/hashes/utils.js';
import { Buffer } from 'buffer';
import type { Algodv2, Indexer, indexerModels } from 'algosdk';

import { statusOf } from '@/services/network/api/failures';

interface Clients {
  getAlgodClient(): Algodv2;
  getIndexerClient(): Indexer;
}

/** Keys are read as UTF-8. */
export type ApplicationState = Map<string, string | bigint>;

export interface ApplicationInfo {
  creator?: string;
  globalStateSchema?: indexerModels.ApplicationStateSchema;
  localStateSchema?: indexerModels.ApplicationStateSchema;
  globalState: ApplicationState;
}

const BYTES = 1;

export const asText = (bytes: Uint8Array): string => Buffer.from(bytes).toString('utf8');

/**
 * Contracts store numbers beyond 64 bits in 32 bytes, for example the total supply of an ARC-200 token. Their first byte is
 * zero, with which no text begins.
 */
const readBytes = (bytes: Uint8Array): string | bigint =>
  bytes.length === 32 && bytes[0] === 0 ? BigInt(`0x${bytesToHex(bytes)}`) : asText(bytes);

const readState = (entries: indexerModels.TealKeyValue[] = []): ApplicationState =>
  new Map(
    entries.map(({ key, value }) => [
      asText(key),
      value.type === BYTES ? readBytes(value.bytes) : value.uint,
    ]),
  );

export async function readApplication(network: Clients, appId: number): Promise<ApplicationInfo> {
  const response = await network
    .getIndexerClient()
    .lookupApplications(appId)
    .do()
    .catch((error) => {
      if (statusOf(error) !== 404) throw error;
    });
  if (!response?.application) throw new Error(`Application ${appId} not found`);
  const { creator, globalStateSchema, localStateSchema, globalState } = response.application.params;
  return {
    creator: creator?.toString(),
    globalStateSchema,
    localStateSchema,
    globalState: readState(globalState),
  };
}

export async function readBox(
  network: Clients,
  appId: number,
  name: Uint8Array,
): Promise<string | bigint> {
  return readBytes(
    (await network.getAlgodClient().getApplicationBoxByName(appId, name).do()).value,
  );
}

/** Undefined when the account has not opted in. */
export async function readLocalState(
  network: Clients,
  appId: number,
  address: string,
): Promise<ApplicationState | undefined> {
  // Not the whole account, which indexers refuse to list if it has more than 1000 assets
  const { appsLocalStates } = await network
    .getIndexerClient()
    .lookupAccountAppLocalStates(address)
    .applicationID(appId)
    .do();
  const [state] = appsLocalStates;
  return state && readState(state.keyValue);
}
