import { OnApplicationComplete, SignedTransaction, TransactionType } from 'algosdk';
import type { ABIValue, BoxReference } from 'algosdk';
import { mintCoins, noteBytes, transaction, TREASURY } from './actions.ts';
import type { Extras } from './actions.ts';
import type { Chain } from './chain/Chain.ts';
import { Refusal } from './chain/errors.ts';
import { simulate } from './chain/simulate.ts';
import type { ConfirmedTransaction } from './chain/types.ts';
import { methodArgs } from './chain/contracts/abi.ts';
import { toBigInt, uint256 } from './chain/contracts/bytes.ts';
import type { NftMetadata, World } from './world.ts';

/** What the devnet does with contracts on its own account, as real calls of them. */

/**
 * Calls a contract's method by its signature. Boxes are named as needed, and the application's account
 * gets what new ones cost, no more: a wallet that forgets to pay for a box is to notice.
 */
export function call(
  chain: Chain,
  sender: string,
  appIndex: number,
  signature: string,
  args: ABIValue[],
  { note }: Extras = {},
): ConfirmedTransaction {
  const app = chain.ledger.apps.get(appIndex);
  if (!app) throw new Refusal(`application ${appIndex} does not exist`);
  const appArgs = methodArgs(signature, args);
  const callWith = (boxes: BoxReference[]) =>
    transaction(chain, {
      type: TransactionType.appl,
      sender,
      note: noteBytes(note),
      appCallParams: { appIndex, onComplete: OnApplicationComplete.NoOpOC, appArgs, boxes },
    });
  return sponsored(chain, app.address, () => {
    const { unnamedBoxes } = simulate(chain, [new SignedTransaction({ txn: callWith([]) })], {
      allowEmptySignatures: true,
      allowUnnamedResources: true,
      fixSigners: true,
    });
    const boxes = unnamedBoxes.map(({ appId, name }) => ({ appIndex: appId, name }));
    return chain.apply([callWith(boxes)])[0]!;
  });
}

/** Lends an account enough for the work, and leaves it what its minimum balance then asks for. */
function sponsored<T>(chain: Chain, address: string, work: () => T): T {
  const loan = 1_000_000n;
  const { ledger } = chain;
  mintCoins(chain, address, loan);
  try {
    return work();
  } finally {
    const own = ledger.balance(address) - loan;
    const least = ledger.minBalance(address);
    ledger.changeAccount(address, { balance: own > least ? own : least });
    ledger.journal.commit();
  }
}

export interface NewToken {
  id?: number;
  contract?: 'arc200' | 'wrappedCoin' | 'carelessToken';
  name: string;
  symbol: string;
  decimals: number;
}

/** Puts an ARC-200 token on the chain, of which nobody has anything yet. */
export const createToken = (
  chain: Chain,
  { id, contract = 'arc200', name, symbol, decimals }: NewToken,
): number =>
  chain.deploy({
    contract,
    creator: TREASURY,
    id,
    globals: {
      name: Buffer.from(name),
      symbol: Buffer.from(symbol),
      decimals: BigInt(decimals),
      totalSupply: uint256(0n),
    },
  });

export const mintToken = (
  chain: Chain,
  contractId: number,
  receiver: string,
  amount: bigint,
  extras?: Extras,
): ConfirmedTransaction =>
  call(chain, TREASURY, contractId, 'mint(address,uint256)void', [receiver, amount], extras);

export const approveToken = (
  chain: Chain,
  contractId: number,
  owner: string,
  spender: string,
  amount: bigint,
  extras?: Extras,
): ConfirmedTransaction =>
  call(chain, owner, contractId, 'arc200_approve(address,uint256)bool', [spender, amount], extras);

export const sendToken = (
  chain: Chain,
  contractId: number,
  sender: string,
  receiver: string,
  amount: bigint,
  extras?: Extras,
): ConfirmedTransaction =>
  call(
    chain,
    sender,
    contractId,
    'arc200_transfer(address,uint256)bool',
    [receiver, amount],
    extras,
  );

/** Puts an ARC-72 collection on the chain, without any NFT yet. */
export const createCollection = (chain: Chain, { id, name }: { id?: number; name: string }) =>
  chain.deploy({
    contract: 'arc72',
    creator: TREASURY,
    id,
    globals: { name: Buffer.from(name), totalSupply: uint256(0n) },
  });

/** Puts the small application for trying things with on the chain, with some money to give away. */
export function createGuestbook(chain: Chain, id?: number): number {
  const appId = chain.deploy({ contract: 'guestbook', creator: TREASURY, id });
  mintCoins(chain, chain.ledger.apps.get(appId)!.address, 1_000_000_000n);
  return appId;
}

/** Makes a collection's next NFT; answers its token id. */
export function mintNft(
  world: World,
  contractId: number,
  owner: string,
  metadata: NftMetadata,
  extras?: Extras,
): bigint {
  const chain = world.chains.zun;
  const supply = chain.ledger.globals.of(contractId).get('totalSupply');
  const tokenId = toBigInt(supply as Uint8Array) + 1n;
  const uri = `ipfs://devnet/${contractId}/${tokenId}.json`;
  call(chain, TREASURY, contractId, 'mint(address,string)uint256', [owner, uri], extras);
  world.nftMetadata.set(uri, metadata);
  return tokenId;
}
