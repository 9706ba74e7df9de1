import { ABIMethod, Transaction, TransactionType } from 'algosdk';
import type { ABIType, ABIValue, TransactionParams } from 'algosdk';
import type { Chain } from './chain/Chain.ts';
import type { Asset, ConfirmedTransaction } from './chain/types.ts';
import { addAsset } from './chain/assets.ts';
import { fromKey, uint256 } from './contracts/bytes.ts';
import { balanceBox } from './contracts/arc200.ts';

/**
 * What the devnet does on its own account: seeding, welcoming and the control service. Everything
 * becomes real transactions of the treasury, so that nodes, indexers and histories agree.
 */
export const TREASURY = 'DUT3E3EOVHO4JKZGUYA4BDN47IVEPGB6RFMJBNVAHCQY4R3KJUI2O3NAZY';

type Fields = Omit<TransactionParams, 'suggestedParams'>;

export function transaction(chain: Chain, fields: Fields): Transaction {
  const { genesisHash, genesisId } = chain.network;
  return new Transaction({
    suggestedParams: {
      fee: 1000,
      flatFee: true,
      minFee: 1000,
      firstValid: chain.lastRound,
      lastValid: chain.lastRound + 1000,
      genesisHash: Buffer.from(genesisHash, 'base64'),
      genesisID: genesisId,
    },
    ...fields,
  });
}

const noteBytes = (note: string | undefined) => (note ? Buffer.from(note) : undefined);

export interface When {
  /** Seconds since the epoch; now when absent */
  at?: number;
  note?: string;
}

/** Makes sure that the account can pay: money comes from nowhere here and only here. */
function endow(chain: Chain, address: string, amount: bigint): void {
  chain.ledger.credit(address, amount);
  chain.ledger.journal.commit();
}

export function fund(
  chain: Chain,
  receiver: string,
  amount: bigint,
  { at, note }: When = {},
): ConfirmedTransaction {
  endow(chain, TREASURY, amount + 1_000_000n);
  return pay(chain, TREASURY, receiver, amount, { at, note });
}

export function pay(
  chain: Chain,
  sender: string,
  receiver: string,
  amount: bigint,
  { at, note }: When = {},
): ConfirmedTransaction {
  const payment = transaction(chain, {
    type: TransactionType.pay,
    sender,
    note: noteBytes(note),
    paymentParams: { receiver, amount },
  });
  return chain.apply([payment], at)[0]!;
}

export type NewAsset = Pick<Asset, 'name' | 'unitName' | 'decimals' | 'total'> &
  Partial<Pick<Asset, 'id' | 'url' | 'creator' | 'manager' | 'freeze' | 'clawback'>>;

/** Puts an asset on the chain, all of it held by its creator, the treasury unless named. */
export function createAsset(
  chain: Chain,
  { id = chain.ledger.newId(), ...asset }: NewAsset,
): number {
  const creator = asset.creator ?? TREASURY;
  endow(chain, creator, 200_000n);
  addAsset(chain.ledger, {
    defaultFrozen: false,
    createdRound: chain.ledger.round,
    ...asset,
    creator,
    id,
  });
  chain.ledger.journal.commit();
  return id;
}

/** Opts the receiver in, at the treasury's cost, and sends the amount from the asset's creator. */
export function giveAsset(
  chain: Chain,
  assetId: number,
  receiver: string,
  amount: bigint,
  { at, note }: When = {},
): void {
  const { ledger } = chain;
  const creator = ledger.assets.get(assetId)!.creator;
  if (!ledger.holdings.of(receiver).has(assetId)) {
    endow(chain, receiver, 100_000n + (ledger.accounts.has(receiver) ? 0n : 100_000n));
    ledger.setHolding(receiver, assetId, { amount: 0n, frozen: false, optedInRound: ledger.round });
    ledger.journal.commit();
  }
  if (amount === 0n) return;
  endow(chain, creator, 1000n);
  const transfer = transaction(chain, {
    type: TransactionType.axfer,
    sender: creator,
    note: noteBytes(note),
    assetTransferParams: { assetIndex: assetId, receiver, amount },
  });
  chain.apply([transfer], at);
}

/** Calls a contract's method by its signature, naming the boxes it needs. */
export function call(
  chain: Chain,
  sender: string,
  appIndex: number,
  signature: string,
  args: ABIValue[],
  { at, note, boxes = [] }: When & { boxes?: string[] } = {},
): ConfirmedTransaction {
  endow(chain, sender, 1000n);
  const method = ABIMethod.fromSignature(signature);
  const appCall = transaction(chain, {
    type: TransactionType.appl,
    sender,
    note: noteBytes(note),
    appCallParams: {
      appIndex,
      onComplete: 0,
      appArgs: [
        method.getSelector(),
        ...args.map((value, i) => (method.args[i]!.type as ABIType).encode(value)),
      ],
      boxes: boxes.map((name) => ({ appIndex, name: fromKey(name) })),
    },
  });
  return chain.apply([appCall], at)[0]!;
}

export interface NewToken {
  id?: number;
  name: string;
  symbol: string;
  decimals: number;
}

export const createToken = (chain: Chain, { id, name, symbol, decimals }: NewToken): number =>
  chain.deploy({
    contract: 'arc200',
    creator: TREASURY,
    id,
    globals: {
      name: Buffer.from(name),
      symbol: Buffer.from(symbol),
      decimals: BigInt(decimals),
      totalSupply: uint256(0n),
    },
  });

/** Makes new tokens for the receiver, and pays for the box that holds them. */
export function mintToken(
  chain: Chain,
  contractId: number,
  receiver: string,
  amount: bigint,
  when: When = {},
): void {
  const app = chain.ledger.apps.get(contractId)!;
  const box = balanceBox(receiver);
  if (!chain.ledger.boxes.of(contractId).has(box)) endow(chain, app.address, 28_500n);
  call(chain, app.creator, contractId, 'mint(address,uint256)void', [receiver, amount], {
    ...when,
    boxes: [box],
  });
}
