/*
 * Applies asset transfers, freezes and configuration changes to the ledger, and throws a Refusal
 * when a rule is broken. Units change hands in move, for plain transfers, clawbacks and closings
 * alike. Changes are written step by step and a later step can still refuse, so the caller has to
 * discard the ledger's changes after a Refusal.
 */
import type { Transaction } from 'algosdk';
import { Refusal } from './errors.ts';
import type { Ledger } from './Ledger.ts';
import type { Asset, Effects } from './types.ts';

function assetOf(ledger: Ledger, id: number): Asset {
  const asset = ledger.assets.get(id);
  if (!asset) throw new Refusal(`asset ${id} does not exist or has been deleted`);
  return asset;
}

/** A clawback also works on frozen accounts. */
function move(
  ledger: Ledger,
  id: number,
  from: string,
  to: string,
  amount: bigint,
  isClawback = false,
): void {
  // Returns before the holdings are looked up, so moving 0 works even without an opt-in or from a
  // frozen holding. Opting in and closing a frozen holding rely on this.
  if (amount === 0n) return;
  const source = ledger.holdings.of(from).get(id);
  if (!source) throw new Refusal(`asset ${id} missing from ${from}`);
  if (source.frozen && !isClawback) throw new Refusal(`asset ${id} frozen in ${from}`);
  if (source.amount < amount)
    throw new Refusal(`underflow on subtracting ${amount} from sender amount ${source.amount}`);
  ledger.setHolding(from, id, { ...source, amount: source.amount - amount });
  // Read only after the sender's holding is written, as both can be the same account: moving 4 of
  // 10 to oneself gives 6, then 10 again. Reading both first would give 14.
  const target = ledger.holdings.of(to).get(id);
  if (!target) throw new Refusal(`receiver error: must optin, asset ${id} missing from ${to}`);
  if (target.frozen && !isClawback) throw new Refusal(`asset ${id} frozen in ${to}`);
  ledger.setHolding(to, id, { ...target, amount: target.amount + amount });
}

export function transferAsset(ledger: Ledger, txn: Transaction, effects: Effects): void {
  const { assetIndex, amount, assetSender, receiver, closeRemainderTo } = txn.assetTransfer!;
  const id = Number(assetIndex);
  const sender = txn.sender.toString();
  const to = receiver.toString();

  // In a clawback, the transaction's sender only authorizes it. The units come from the account in
  // assetSender.
  if (assetSender) {
    const asset = assetOf(ledger, id);
    if (asset.clawback !== sender)
      throw new Refusal(`clawback not allowed: sender ${sender} is not the clawback address`);
    if (closeRemainderTo) throw new Refusal('cannot close asset by clawback');
    move(ledger, id, assetSender.toString(), to, amount, true);
    return;
  }

  // Sending 0 to oneself opts in. An existing holding is left alone, as replacing it would reset
  // its amount and frozen state.
  if (sender === to && amount === 0n && !ledger.holdings.of(sender).has(id)) {
    const asset = assetOf(ledger, id);
    ledger.setHolding(sender, id, {
      amount: 0n,
      frozen: asset.defaultFrozen,
      optedInRound: ledger.round,
    });
  }
  move(ledger, id, sender, to, amount);

  if (closeRemainderTo) {
    // Read after the transfer, so it is what is left: sending 4 of 10 closes out the other 6.
    const remainder = ledger.holdings.of(sender).get(id);
    if (!remainder) throw new Refusal(`asset ${id} not present in account ${sender}`);
    // Unlike assetOf, this accepts a deleted asset, so that accounts can still remove the empty
    // holdings that its destruction leaves behind.
    const asset = ledger.assets.get(id);
    if (asset?.creator === sender) throw new Refusal('cannot close asset ID in allocating account');
    const target = closeRemainderTo.toString();
    // A frozen holding can still be closed to the asset's creator
    move(ledger, id, sender, target, remainder.amount, asset?.creator === target);
    // After closing to itself, the account still has the amount
    const left = ledger.holdings.of(sender).get(id)!.amount;
    if (left !== 0n) throw new Refusal(`asset ${id} not zero (${left}) after closing`);
    ledger.setHolding(sender, id, undefined);
    effects.assetCloseAmount = remainder.amount;
  }
}

export function freezeAsset(ledger: Ledger, txn: Transaction): void {
  const { assetIndex, freezeAccount, frozen } = txn.assetFreeze!;
  const asset = assetOf(ledger, Number(assetIndex));
  // An asset without a freeze address matches no sender, so its holdings can't be frozen or
  // unfrozen.
  if (asset.freeze !== txn.sender.toString())
    throw new Refusal(
      `freeze not allowed: sender ${txn.sender} is not the freeze address of asset ${asset.id}`,
    );
  const holder = freezeAccount.toString();
  const holding = ledger.holdings.of(holder).get(asset.id);
  if (!holding) throw new Refusal(`asset not found in account ${holder}`);
  ledger.setHolding(holder, asset.id, { ...holding, frozen });
}

export function configureAsset(ledger: Ledger, txn: Transaction, effects: Effects): void {
  const config = txn.assetConfig!;
  const sender = txn.sender.toString();
  const roles = {
    manager: config.manager?.toString(),
    reserve: config.reserve?.toString(),
    freeze: config.freeze?.toString(),
    clawback: config.clawback?.toString(),
  };

  // Index 0 creates an asset. With another index, the presence of any role decides between
  // changing the asset and destroying it.
  if (config.assetIndex === 0n) {
    if (config.decimals > 19)
      throw new Refusal(`transaction asset decimals is too high (max is 19): ${config.decimals}`);
    const id = ledger.newId();
    addAsset(ledger, {
      id,
      creator: sender,
      total: config.total,
      decimals: config.decimals,
      defaultFrozen: config.defaultFrozen,
      name: config.assetName,
      unitName: config.unitName,
      url: config.assetURL,
      metadataHash: config.assetMetadataHash,
      ...roles,
      createdRound: ledger.round,
    });
    effects.createdAssetId = id;
    return;
  }

  const asset = assetOf(ledger, Number(config.assetIndex));
  if (!asset.manager || asset.manager !== sender)
    throw new Refusal(
      `this transaction should be issued by the manager. It is issued by ${sender}, manager key ${asset.manager ?? ''}`,
    );
  // All four roles are replaced, so an omitted one is cleared for good: sending only the manager
  // removes the reserve, freeze and clawback addresses.
  if (Object.values(roles).some(Boolean)) {
    // A role that was cleared can't be set again
    const remainingRoles = Object.entries(roles).map(([role, address]) => [
      role,
      asset[role as keyof typeof roles] ? address : undefined,
    ]);
    ledger.assets.set(asset.id, { ...asset, ...Object.fromEntries(remainingRoles) });
    return;
  }
  // Destroying needs the whole supply back with the creator. A missing holding fails too, as
  // undefined never equals the total.
  const left = ledger.holdings.of(asset.creator).get(asset.id);
  if (left?.amount !== asset.total)
    throw new Refusal(
      `cannot destroy asset: creator is holding only ${left?.amount ?? 0}/${asset.total}`,
    );
  ledger.setHolding(asset.creator, asset.id, undefined);
  ledger.createdAssets.of(asset.creator).delete(asset.id);
  ledger.assets.delete(asset.id);
}

/**
 * Gives the creator the whole supply, unfrozen even if defaultFrozen is set.
 */
export function addAsset(ledger: Ledger, asset: Asset): void {
  ledger.assets.set(asset.id, asset);
  ledger.createdAssets.of(asset.creator).set(asset.id, true);
  ledger.setHolding(asset.creator, asset.id, {
    amount: asset.total,
    frozen: false,
    optedInRound: ledger.round,
  });
}
