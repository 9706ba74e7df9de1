import type { Chain } from './chain/Chain.ts';
import type { App, ConfirmedTransaction } from './chain/types.ts';
import { approvedBox, nftTransferred, ownerBox, uriBox } from './chain/contracts/arc72.ts';
import { addressOf, toBigInt } from './chain/contracts/bytes.ts';
import { logsOf } from './tokens.ts';

export interface Collection {
  contractId: number;
  name: string;
  totalSupply: number;
  creator: string;
  createdRound: number;
}

export interface Nft {
  contractId: number;
  tokenId: bigint;
  owner: string;
  approved?: string;
  metadataUri: string;
}

const isCollection = (app: App) => app.contract === 'arc72';

export const collections = (chain: Chain): Collection[] =>
  chain.ledger.apps
    .values()
    .filter(isCollection)
    .map(({ id, creator, createdRound }) => {
      const globals = chain.ledger.globals.of(id);
      return {
        contractId: id,
        name: Buffer.from(globals.get('name') as Uint8Array).toString(),
        totalSupply: Number(toBigInt(globals.get('totalSupply') as Uint8Array)),
        creator,
        createdRound,
      };
    });

export const collectionNfts = (chain: Chain, { contractId, totalSupply }: Collection): Nft[] =>
  Array.from({ length: totalSupply }, (_, i) => {
    const tokenId = BigInt(i + 1);
    const box = (name: string) => chain.ledger.boxes.of(contractId).get(name);
    const approved = box(approvedBox(tokenId));
    return {
      contractId,
      tokenId,
      owner: addressOf(box(ownerBox(tokenId))!),
      approved: approved && addressOf(approved),
      metadataUri: Buffer.from(box(uriBox(tokenId))!).toString(),
    };
  });

export interface NftTransfer {
  contractId: number;
  tokenId: bigint;
  from: string;
  to: string;
  transaction: ConfirmedTransaction;
}

/** All transfers of all NFTs including their minting, oldest first */
export const nftTransfers = (chain: Chain): NftTransfer[] =>
  chain.history.logged.flatMap((transaction) =>
    [...logsOf(transaction)].flatMap(([contractId, log]) => {
      const event = nftTransferred.decode(log) as [string, string, bigint] | undefined;
      if (!event) return [];
      const [from, to, tokenId] = event;
      return [{ contractId, tokenId, from, to, transaction }];
    }),
  );
