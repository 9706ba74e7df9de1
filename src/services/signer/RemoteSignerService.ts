import { base64ToBytes, bytesToBase64, decodeUnsignedTransaction, type Transaction } from 'algosdk';

import { crypto } from '@/platform/adapters';
import { toError } from '@/utils/errors/errorCauses';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import { NetworkService } from '@/services/network/NetworkService';
import { signOffline } from '@/services/secure/offlineSigning';
import {
  explainRefusal,
  isRemoteSignerPairing,
  isRemoteSignerRequest,
  isRemoteSignerResponse,
  signingAddressOf,
  REMOTE_SIGNER_CONSTANTS,
  type RemoteSignerPairing,
  type RemoteSignerPayload,
  type RemoteSignerRequest,
  type RemoteSignerResponse,
} from './protocol';

const { PROTOCOL_VERSION, SINGLE_QR_MAX_BYTES } = REMOTE_SIGNER_CONSTANTS;

export interface RemoteSignerRequestOptions {
  /** The auth address for each transaction, if its sender is rekeyed. */
  authAddresses?: readonly (string | undefined)[];
  dappName?: string;
  description?: string;
}

interface PairingAccount {
  address: string;
  publicKey: string;
  label?: string;
}

/** Creates and reads the messages between wallet and signer. It has no state. */
export class RemoteSignerServiceClass {
  private static instance?: RemoteSignerServiceClass;

  static getInstance(): RemoteSignerServiceClass {
    return (this.instance ??= new RemoteSignerServiceClass());
  }

  encodePayload(payload: RemoteSignerPayload): string {
    return JSON.stringify(payload);
  }

  /** Checks only that the version and the type are set. Callers must validate the rest. */
  decodePayload(text: string): RemoteSignerPayload {
    let payload: Partial<RemoteSignerPayload> | null;
    try {
      payload = JSON.parse(text);
    } catch (cause) {
      throw new Error('Invalid QR code: not valid JSON', { cause });
    }
    if (!payload?.v || !payload.t) throw new Error('Invalid payload: missing version or type');
    return payload as RemoteSignerPayload;
  }

  isRequest = isRemoteSignerRequest;
  isResponse = isRemoteSignerResponse;
  isPairing = isRemoteSignerPairing;

  /** The size in UTF-8 bytes. */
  getPayloadSize(payload: RemoteSignerPayload): number {
    return new TextEncoder().encode(this.encodePayload(payload)).length;
  }

  needsAnimatedQR(payload: RemoteSignerPayload): boolean {
    return this.getPayloadSize(payload) > SINGLE_QR_MAX_BYTES;
  }

  /** `signers` contains the signing address for each transaction. The default is its sender. */
  async createSigningRequest(
    transactions: readonly Transaction[],
    signers: readonly (string | undefined)[],
    { authAddresses, dappName, description }: RemoteSignerRequestOptions = {},
  ): Promise<RemoteSignerRequest> {
    const hash = transactions[0]?.genesisHash;
    const genesisHash = hash ? bytesToBase64(hash) : '';
    const request: RemoteSignerRequest = {
      v: PROTOCOL_VERSION,
      t: 'req',
      id: crypto.randomUUID(),
      ts: Date.now(),
      net: networkOfGenesisHash(genesisHash) ?? NetworkService.getInstance().getCurrentNetworkId(),
      gh: genesisHash,
      txns: transactions.map((transaction, i) => ({
        i,
        b: bytesToBase64(transaction.toByte()),
        s: signers[i] || transaction.sender.toString(),
        a: authAddresses?.[i] || undefined,
      })),
    };
    if (dappName || description)
      request.meta = { app: dappName || undefined, desc: description || undefined };
    return request;
  }

  createSingleTxnRequest(
    transaction: Transaction,
    signer: string,
    authAddress?: string,
  ): Promise<RemoteSignerRequest> {
    return this.createSigningRequest([transaction], [signer], { authAddresses: [authAddress] });
  }

  createSuccessResponse(
    requestId: string,
    signedTransactions: readonly Uint8Array[],
  ): RemoteSignerResponse {
    const sigs = signedTransactions.map((bytes, i) => ({ i, b: bytesToBase64(bytes) }));
    return { ...responseTo(requestId), ok: true, sigs };
  }

  createErrorResponse(requestId: string, code: string, message: string): RemoteSignerResponse {
    return { ...responseTo(requestId), ok: false, err: { c: code, m: message } };
  }

  createPairingPayload(
    deviceId: string,
    deviceName: string,
    accounts: readonly PairingAccount[],
  ): RemoteSignerPairing {
    return {
      v: PROTOCOL_VERSION,
      t: 'pair',
      dev: deviceId,
      name: deviceName,
      accts: accounts.map(({ address, publicKey, label }) => ({
        addr: address,
        pk: publicKey,
        label: label || undefined,
      })),
      ts: Date.now(),
    };
  }

  /** Throws if one of them isn't an unsigned transaction. */
  decodeRequestTransactions({ txns }: RemoteSignerRequest): Transaction[] {
    return txns.map(({ b }) => decodeUnsignedTransaction(base64ToBytes(b)));
  }

  /** Signs all transactions of the request with keys on this phone. If one fails, an error response is returned. */
  async signRequest(
    request: RemoteSignerRequest,
    pin?: string,
    onProgress?: (position: number, count: number) => void,
  ): Promise<RemoteSignerResponse> {
    const { id, txns } = request;
    try {
      const signed: Uint8Array[] = [];
      for (const [k, transaction] of this.decodeRequestTransactions(request).entries()) {
        onProgress?.(k + 1, txns.length);
        signed.push(await signOffline(transaction, signingAddressOf(txns[k]!), pin));
      }
      return this.createSuccessResponse(id, signed);
    } catch (error) {
      console.error('Signing failed:', error);
      return this.createErrorResponse(id, 'FAILED', toError(error).message || 'Signing failed');
    }
  }

  /** Returns the transactions in the order of the request. */
  extractSignedTransactions(response: RemoteSignerResponse): Uint8Array[] {
    const { ok, sigs } = response;
    if (!ok || !sigs)
      throw new Error(explainRefusal(response, 'Response does not contain signatures'));
    return [...sigs].sort((a, b) => a.i - b.i).map(({ b }) => base64ToBytes(b));
  }

  /** Checks the response's id, version and number of signatures. `readResponse` also checks the signed transactions. */
  validateResponse(
    response: RemoteSignerResponse,
    request: RemoteSignerRequest,
  ): { valid: boolean; error?: string } {
    if (response.id !== request.id)
      return { valid: false, error: 'Response ID does not match request' };
    if (response.v !== PROTOCOL_VERSION)
      return { valid: false, error: 'Protocol version mismatch' };
    if (response.ok && response.sigs?.length !== request.txns.length)
      return { valid: false, error: 'Signature count does not match transaction count' };
    return { valid: true };
  }
}

export const RemoteSignerService = RemoteSignerServiceClass.getInstance();

const responseTo = (id: string) => ({ v: PROTOCOL_VERSION, t: 'res', id, ts: Date.now() }) as const;
