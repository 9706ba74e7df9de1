import { Transaction, TransactionType } from 'algosdk';
import type { TransactionParams } from 'algosdk';
import type { Chain } from './chain/Chain.ts';
import { Refusal } from './chain/errors.ts';
import type { Asset, ConfirmedTransaction } from './chain/types.ts';
import { addAsset } from './chain/assets.ts';

/**
 * The account that funds others. Seeding and the control service use real transactions of it, so that nodes, indexers
 * and histories agree.
 */
export const TREASURY = 'DUT3E3EOVHO4JKZGUYA4BDN47IVEPGB6RFMJBNVAHCQY4R3KJUI2O3NAZY';

/** The minimum balance of an account, and the amount that each asset adds to it */
const MIN_BALANCE = 100_000n;

type TransactionFields = Omit<TransactionParams, 'suggestedParams'>;

export function transaction(chain: Chain, fields: TransactionFields): Transaction {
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

export const noteBytes = (note: string | undefined) => (note ? Buffer.from(note) : undefined);

export interface TransactionOptions {
  note?: string;
}

/** Credits coins without a transaction. */
export function mintCoins(chain: Chain, address: string, amount: bigint): void {
  chain.ledger.credit(address, amount);
  chain.ledger.journal.commit();
}

export function fund(
  chain: Chain,
  receiver: string,
  amount: bigint,
  { note }: TransactionOptions = {},
): ConfirmedTransaction {
  return pay(chain, TREASURY, receiver, amount, { note });
}

export function pay(
  chain: Chain,
  sender: string,
  receiver: string,
  amount: bigint,
  { note }: TransactionOptions = {},
): ConfirmedTransaction {
  const payment = transaction(chain, {
    type: TransactionType.pay,
    sender,
    note: noteBytes(note),
    paymentParams: { receiver, amount },
  });
  return chain.apply([payment])[0]!;
}

export type NewAsset = Pick<Asset, 'name' | 'unitName' | 'decimals' | 'total'> &
  Partial<Pick<Asset, 'id' | 'url' | 'creator' | 'manager' | 'freeze' | 'clawback'>>;

/** Creates an asset. Its creator, by default the treasury, holds the total supply. */
export function createAsset(
  chain: Chain,
  { id = chain.ledger.newId(), ...asset }: NewAsset,
): number {
  const creator = asset.creator ?? TREASURY;
  mintCoins(chain, creator, MIN_BALANCE);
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

/** Opts the receiver in, at no cost, and sends the amount, by default from the asset's creator. */
export function giveAsset(
  chain: Chain,
  assetIndex: number,
  receiver: string,
  amount: bigint,
  { note, from }: TransactionOptions & { from?: string } = {},
): ConfirmedTransaction {
  const { ledger } = chain;
  const asset = ledger.assets.get(assetIndex);
  if (!asset) throw new Refusal(`asset ${assetIndex} does not exist`);
  if (!ledger.holdings.of(receiver).has(assetIndex)) {
    mintCoins(chain, receiver, ledger.accounts.has(receiver) ? MIN_BALANCE : 2n * MIN_BALANCE);
    ledger.setHolding(receiver, assetIndex, {
      amount: 0n,
      frozen: false,
      optedInRound: ledger.round,
    });
    ledger.journal.commit();
  }
  const transfer = transaction(chain, {
    type: TransactionType.axfer,
    sender: from ?? asset.creator,
    note: noteBytes(note),
    assetTransferParams: { assetIndex, receiver, amount },
  });
  return chain.apply([transfer])[0]!;
}

/** Makes `rekeyTo` the account's signer. */
export function rekey(chain: Chain, sender: string, rekeyTo: string): ConfirmedTransaction {
  const payment = transaction(chain, {
    type: TransactionType.pay,
    sender,
    rekeyTo,
    paymentParams: { receiver: sender, amount: 0 },
  });
  return chain.apply([payment])[0]!;
}
