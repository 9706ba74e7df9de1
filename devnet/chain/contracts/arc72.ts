/*
 * Implements an NFT collection whose state lies in boxes and one global counter. Owner, URI and
 * approval are stored per token id, operators per pair of accounts, and counts per owner. Minting
 * and transferring both write the owner box, adjust the counts and log the same event. The counts
 * are not derived from the owner boxes, so code that changes an owner has to change the counts as
 * well.
 */
import { ALGORAND_ZERO_ADDRESS_STRING, decodeAddress } from 'algosdk';
import { createHash } from 'node:crypto';
import type { Call } from './Contract.ts';
import { abiContract, contractEvent, assert } from './abi.ts';
import { addressKey, addressOf, toBigInt, toKey, uint256 } from './bytes.ts';

/**
 * The prefix keeps the boxes of one token apart, as the names for owner, URI and approval end in
 * the same 32 bytes. Token 1 gives `n`, 31 zero bytes and a 1.
 */
export const ownerBox = (tokenId: bigint): string => `n${toKey(uint256(tokenId))}`;
export const uriBox = (tokenId: bigint): string => `u${toKey(uint256(tokenId))}`;
export const approvedBox = (tokenId: bigint): string => `a${toKey(uint256(tokenId))}`;
/** Costs 28,500 base units of minimum balance, which the sender of the first transfer to a new owner must pay. */
export const countBox = (owner: string): string => `b${addressKey(owner)}`;
/**
 * Both keys with the prefix would need 65 bytes, and a box name on Algorand may have at most 64,
 * so the keys are hashed to 32. The owner comes first: swapping the two accounts gives another
 * box.
 */
const operatorBox = (owner: string, operator: string): string =>
  `o${toKey(
    createHash('sha256')
      .update(addressKey(owner) + addressKey(operator), 'latin1')
      .digest(),
  )}`;

export const nftTransferred = contractEvent('arc72_Transfer(address,address,uint256)');
const nftApproved = contractEvent('arc72_Approval(address,address,uint256)');
const operatorApproved = contractEvent('arc72_ApprovalForAll(address,address,bool)');

/** As the standard requires, the zero address for a token that does not exist */
const ownerOf = (call: Call, tokenId: bigint): string => {
  const owner = call.getBox(ownerBox(tokenId));
  return owner ? addressOf(owner) : ALGORAND_ZERO_ADDRESS_STRING;
};

const approvedFor = (call: Call, tokenId: bigint): string => {
  const approved = call.getBox(approvedBox(tokenId));
  return approved ? addressOf(approved) : ALGORAND_ZERO_ADDRESS_STRING;
};

const isOperator = (call: Call, owner: string, operator: string): boolean =>
  call.getBox(operatorBox(owner, operator)) !== undefined;

/**
 * A missing box counts as 0, so an account's first token creates its box.
 */
const count = (call: Call, owner: string, change: bigint): void =>
  call.setBox(countBox(owner), uint256(toBigInt(call.getBox(countBox(owner))) + change));

const supply = (call: Call): bigint => toBigInt(call.getGlobal('totalSupply') as Uint8Array);

export const arc72 = abiContract({
  'arc72_ownerOf(uint256)address': ownerOf,
  'arc72_tokenURI(uint256)byte[256]': (call, tokenId: bigint) => {
    const uri = new Uint8Array(256);
    // The return type has a fixed length, so a shorter URI is followed by zero bytes.
    uri.set(call.getBox(uriBox(tokenId)) ?? []);
    return uri;
  },
  'arc72_transferFrom(address,address,uint256)void': (
    call,
    from: string,
    to: string,
    tokenId: bigint,
  ) => {
    const { sender } = call;
    assert(ownerOf(call, tokenId) === from, 'not the owner');
    assert(
      sender === from || approvedFor(call, tokenId) === sender || isOperator(call, from, sender),
      'not approved',
    );
    call.setBox(ownerBox(tokenId), decodeAddress(to).publicKey);
    // The approval is stored by token and not by owner, so if it stayed, the approved account
    // could move the token away from its new owner.
    call.setBox(approvedBox(tokenId), undefined);
    count(call, from, -1n);
    count(call, to, 1n);
    call.log(nftTransferred.encode(from, to, tokenId));
  },
  'arc72_approve(address,uint256)void': (call, approved: string, tokenId: bigint) => {
    const owner = ownerOf(call, tokenId);
    assert(call.sender === owner || isOperator(call, owner, call.sender), 'not the owner');
    call.setBox(approvedBox(tokenId), decodeAddress(approved).publicKey);
    call.log(nftApproved.encode(owner, approved, tokenId));
  },
  'arc72_setApprovalForAll(address,bool)void': (call, operator: string, approved: boolean) => {
    const box = operatorBox(call.sender, operator);
    // Storing a 0 would still count as an approval, because `isOperator` only asks whether the box
    // exists.
    call.setBox(box, approved ? Uint8Array.of(1) : undefined);
    call.log(operatorApproved.encode(call.sender, operator, approved));
  },
  'arc72_getApproved(uint256)address': approvedFor,
  'arc72_isApprovedForAll(address,address)bool': isOperator,
  'arc72_balanceOf(address)uint256': (call, owner: string) =>
    toBigInt(call.getBox(countBox(owner))),
  'arc72_totalSupply()uint256': supply,
  // Token ids start at 1
  'arc72_tokenByIndex(uint256)uint256': (call, index: bigint) => {
    // With a supply of 3, the indexes 0 to 2 give the ids 1 to 3.
    assert(index < supply(call), 'no such token');
    return index + 1n;
  },
  'mint(address,string)uint256': (call, to: string, uri: string) => {
    assert(call.sender === call.app.creator, 'not the creator');
    const tokenId = supply(call) + 1n;
    call.setGlobal('totalSupply', uint256(tokenId));
    call.setBox(ownerBox(tokenId), decodeAddress(to).publicKey);
    call.setBox(uriBox(tokenId), Buffer.from(uri));
    count(call, to, 1n);
    call.log(nftTransferred.encode(ALGORAND_ZERO_ADDRESS_STRING, to, tokenId));
    return tokenId;
  },
});
