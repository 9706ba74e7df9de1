import { sha512_256 } from '@noble/hashes/sha2.js';
import { ABIType, abiTypeIsReference, abiTypeIsTransaction } from 'algosdk';

import type { AppCallRouteParams, KeyregRouteParams } from '@/services/deeplink/types';
import type { ApplParams, KeyregParams } from '@/services/transactions/types';
import { quoteText } from '@/utils/sanitizeText';
import { decodeBase64Url } from '@/utils/uris/base64Url';

const utf8 = (text: string) => new TextEncoder().encode(text);

/** Returns undefined if a key is not valid base64url or has the wrong length. */
export function keyregParamsOf(link: KeyregRouteParams): KeyregParams | undefined {
  const { address, fee, note, networkId } = link;
  const offline = { address, fee, note, networkId, nonParticipation: false };
  if (!link.isOnline) return offline;
  try {
    return {
      ...offline,
      voteKey: decodeKey(link.votekey, 32),
      selectionKey: decodeKey(link.selkey, 32),
      stateProofKey: link.sprfkey ? decodeKey(link.sprfkey, 64) : undefined,
      voteFirst: link.votefst,
      voteLast: link.votelst,
      voteKeyDilution: link.votekd,
    };
  } catch {
    return undefined;
  }
}

function decodeKey(text = '', length: number): Uint8Array {
  const key = decodeBase64Url(text);
  if (key.length !== length) throw new Error(`A key of this kind has ${length} bytes`);
  return key;
}

/** Returns undefined if the name of a box is not valid base64url. */
export function applParamsOf(link: AppCallRouteParams, sender: string): ApplParams | undefined {
  const { appId, method, foreignApps, foreignAssets, fee, note, networkId } = link;
  // In ARC-4 the first argument selects the method. We compute it, so that the shown method is the one that is called
  const selector = method ? [sha512_256(utf8(method)).slice(0, 4)] : [];
  const appArgs = [...selector, ...link.args.map(decodeArgument)];
  try {
    const boxes = link.boxes.map((name) => ({ appIndex: appId, name: decodeBase64Url(name) }));
    return {
      senderAddress: sender,
      appId,
      appArgs: appArgs.length > 0 ? appArgs : undefined,
      foreignApps,
      foreignAssets,
      accounts: link.foreignAccounts,
      boxes: boxes.length > 0 ? boxes : undefined,
      fee,
      note,
      networkId,
    };
  } catch {
    return undefined;
  }
}

function decodeArgument(text: string): Uint8Array {
  try {
    return decodeBase64Url(text);
  } catch {
    return utf8(text);
  }
}

/** The type of an argument. Anything else than the types of ARC-4 are words of the link's author, which are quoted. */
export function typeText(type: string): string {
  const quoted = quoteText(type);
  if (!quoted.includes(type)) return quoted; // it is too long, and could keep the parser busy
  if (abiTypeIsTransaction(type) || abiTypeIsReference(type)) return type;
  try {
    return ABIType.from(type).toString() === type ? type : quoted;
  } catch {
    return quoted;
  }
}

/** For display. A tuple counts as one type, as it is one argument. */
export function parseMethodSignature(signature: string) {
  const open = signature.indexOf('(');
  const types: string[] = [];
  let depth = 0;
  for (let start = open + 1, i = start; open > 0 && i < signature.length; i++) {
    const character = signature[i];
    if (depth === 0 && (character === ',' || character === ')')) {
      if (character === ',' || i > open + 1) types.push(signature.slice(start, i));
      start = i + 1;
      if (character === ')') {
        return { name: signature.slice(0, open), types, returns: signature.slice(start) };
      }
    } else if (character === '(') depth++;
    else if (character === ')') depth--;
  }
  return undefined;
}
