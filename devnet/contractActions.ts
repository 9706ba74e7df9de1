/*
 * Creates the devnet's contracts on a chain and calls their methods without signatures. The mint,
 * approve and transfer helpers go through call(), which lends the application's account some
 * coins, simulates the call to learn which boxes it touches, and then applies it with those boxes
 * named. Creation goes through chain.deploy() instead, with the treasury as the creator. An
 * application must exist before a method can be called on it.
 */
import { OnApplicationComplete, SignedTransaction, TransactionType } from 'algosdk';
import type { ABIValue, BoxReference } from 'algosdk';
import { mintCoins, noteBytes, transaction, TREASURY } from './actions.ts';
import type { TransactionOptions } from './actions.ts';
import type { Chain } from './chain/Chain.ts';
import { Refusal } from './chain/errors.ts';
import { simulate } from './chain/simulate.ts';
import type { ConfirmedTransaction } from './chain/types.ts';
import { methodArgs } from './chain/contracts/abi.ts';
import { toBigInt, uint256 } from './chain/contracts/bytes.ts';
import type { NftMetadata, World } from './world.ts';

/**
 * Calls a contract's method by its signature, with the box references that it needs. The application's account is
 * funded with exactly the minimum balance of new boxes, so that a wallet that doesn't pay for a box fails.
 */
export function call(
  chain: Chain,
  sender: string,
  appIndex: number,
  signature: string,
  args: ABIValue[],
  { note }: TransactionOptions = {},
): ConfirmedTransaction {
  const app = chain.ledger.apps.get(appIndex);
  if (!app) throw new Refusal(`application ${appIndex} does not exist`);
  const appArgs = methodArgs(signature, args);
  // Used twice: without boxes for the simulation, then with the boxes that it found. Other
  // applications that own such boxes must be named as well: for a call to 5 with boxes of 5, 7 and
  // 7, otherApps() gives [7].
  const callWith = (boxes: BoxReference[]) =>
    transaction(chain, {
      type: TransactionType.appl,
      sender,
      note: noteBytes(note),
      appCallParams: {
        appIndex,
        onComplete: OnApplicationComplete.NoOpOC,
        appArgs,
        boxes,
        foreignApps: otherApps(appIndex, boxes),
      },
    });
  // The loan covers the simulation too, because that also checks minimum balances and would
  // otherwise stop at a new box.
  return withFunding(chain, app.address, () => {
    // The transaction is unsigned: allowEmptySignatures skips the signature check, and fixSigners
    // the check of the auth address, so a rekeyed sender works too. A failure reported here is
    // passed over, since only the boxes matter; the run that counts is the one below.
    const { unnamedBoxes } = simulate(chain, [new SignedTransaction({ txn: callWith([]) })], {
      allowEmptySignatures: true,
      allowUnnamedResources: true,
      fixSigners: true,
    });
    const boxes = unnamedBoxes.map(({ appId, name }) => ({ appIndex: appId, name }));
    return chain.apply([callWith(boxes)])[0]!;
  });
}

/** The applications that a call must name because of its boxes. */
export const otherApps = (appIndex: number, boxes: readonly BoxReference[]): number[] =>
  [...new Set(boxes.map((box) => Number(box.appIndex)))].filter((id) => id !== appIndex);

/** Funds an account for the work, and afterwards leaves it only its minimum balance. */
function withFunding<T>(chain: Chain, address: string, work: () => T): T {
  const loan = 1_000_000n;
  const { ledger } = chain;
  mintCoins(chain, address, loan);
  try {
    return work();
  } finally {
    // This also runs when the work throws, so the loan is taken back either way. The result is
    // negative if the call spent part of the loan.
    const ownBalance = ledger.balance(address) - loan;
    const minimum = ledger.minBalance(address);
    // An account that began with 0 and now needs 128,500 ends with 128,500. One that began with
    // 5,000,000 and paid out 2,000,000 keeps its 3,000,000.
    ledger.changeAccount(address, { balance: ownBalance > minimum ? ownBalance : minimum });
    ledger.journal.commit();
  }
}

/**
 * Without `contract`, the token runs 'arc200'. `decimals` must be a whole number, because BigInt()
 * throws on a fraction.
 */
export interface NewToken {
  id?: number;
  contract?: 'arc200' | 'wrappedCoin' | 'buggyToken';
  name: string;
  symbol: string;
  decimals: number;
}

/** Creates an ARC-200 token without any supply. */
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

/**
 * The treasury is the sender, the same account that createToken() sets as the creator. The amount
 * is in base units.
 */
export const mintToken = (
  chain: Chain,
  contractId: number,
  receiver: string,
  amount: bigint,
  extras?: TransactionOptions,
): ConfirmedTransaction =>
  call(chain, TREASURY, contractId, 'mint(address,uint256)void', [receiver, amount], extras);

/**
 * The owner is the sender of the call, but doesn't have to sign it.
 */
export const approveToken = (
  chain: Chain,
  contractId: number,
  owner: string,
  spender: string,
  amount: bigint,
  extras?: TransactionOptions,
): ConfirmedTransaction =>
  call(chain, owner, contractId, 'arc200_approve(address,uint256)bool', [spender, amount], extras);

export const sendToken = (
  chain: Chain,
  contractId: number,
  sender: string,
  receiver: string,
  amount: bigint,
  extras?: TransactionOptions,
): ConfirmedTransaction =>
  call(
    chain,
    sender,
    contractId,
    'arc200_transfer(address,uint256)bool',
    [receiver, amount],
    extras,
  );

/** Creates an empty ARC-72 collection. */
export const createCollection = (chain: Chain, { id, name }: { id?: number; name: string }) =>
  chain.deploy({
    contract: 'arc72',
    creator: TREASURY,
    id,
    globals: { name: Buffer.from(name), totalSupply: uint256(0n) },
  });

/** Creates the guestbook application, with some coins for its gifts. */
export function createGuestbook(chain: Chain, id?: number): number {
  // The application's account is known only once it is deployed, so the coins have to follow in a
  // second step.
  const appId = chain.deploy({ contract: 'guestbook', creator: TREASURY, id });
  mintCoins(chain, chain.ledger.apps.get(appId)!.address, 1_000_000_000n);
  return appId;
}

/** Mints the collection's next NFT and returns its token id. */
export function mintNft(
  world: World,
  contractId: number,
  owner: string,
  metadata: NftMetadata,
  extras?: TransactionOptions,
): bigint {
  const chain = world.chains.zun;
  const supply = chain.ledger.globals.of(contractId).get('totalSupply');
  // The id is worked out before the call because the URI contains it: with a supply of 4, the
  // token is 5 and its URI ends in /5.json.
  const tokenId = toBigInt(supply as Uint8Array) + 1n;
  const uri = `ipfs://devnet/${contractId}/${tokenId}.json`;
  call(chain, TREASURY, contractId, 'mint(address,string)uint256', [owner, uri], extras);
  // Stored after the call, so that a mint that throws leaves no metadata behind.
  world.nftMetadata.set(uri, metadata);
  return tokenId;
}
