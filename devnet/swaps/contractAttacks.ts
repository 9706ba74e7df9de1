import { getApplicationAddress } from 'algosdk';
import type { Chain } from '../chain/Chain.ts';
import { methodArgs } from '../chain/contracts/abi.ts';
import { allowanceBox, balanceBox } from '../chain/contracts/arc200.ts';
import { approvedBox, countBox, ownerBox } from '../chain/contracts/arc72.ts';
import { fromKey } from '../chain/contracts/bytes.ts';
import {
  TOKEN_APPROVAL,
  TOKEN_TRANSFER_FROM,
  TOKEN_TRANSFER,
} from '../chain/contracts/exchange.ts';
import { BORROW, CLAW_BACK, SELL } from '../chain/contracts/scam.ts';
import { mintToken } from '../contractActions.ts';
import { allowances, token, tokenBalance } from '../tokens.ts';
import { amountOf, appCall, BALANCE_BOX, transfer } from './group.ts';
import type { Attack, SwapContext } from './swapContext.ts';
import { attacker } from './swapContext.ts';
import { unwrap, WRAPPED_COIN } from './wrapping.ts';

/** An ARC-200 token that some accounts hold */
const UNIT = 420069;
/** A collection of NFTs */
const COLLECTION = 40400001;
/** The attacker's contract */
export const SCAM_APP = 40500002;
const scamAddress = getApplicationAddress(SCAM_APP).toString();

const boxes = (appIndex: number, ...names: string[]) =>
  names.map((name) => ({ appIndex, name: fromKey(name) }));

const takeSwapInput = ({ chain, sender, order }: SwapContext) =>
  transfer(chain, sender, order.from, attacker.address, amountOf(order));

/** Includes the payment for the allowance's box. */
function allow(
  context: SwapContext,
  id: number,
  spender: string,
  amount: bigint,
  method = TOKEN_APPROVAL,
) {
  const { chain, sender } = context;
  const names = boxes(id, allowanceBox(sender, spender));
  return [
    transfer(chain, sender, 0, getApplicationAddress(id).toString(), BALANCE_BOX),
    appCall(chain, sender, id, methodArgs(method, [spender, amount]), names),
  ];
}

export function deployScam(chain: Chain): void {
  if (!chain.ledger.apps.has(SCAM_APP))
    chain.deploy({ contract: 'scam', creator: attacker.address, id: SCAM_APP });
}

function sellToken({ chain, sender }: SwapContext, id: number, amount: bigint, size = 0) {
  deployScam(chain);
  if (token(chain, id)) mintToken(chain, id, scamAddress, amount);
  const places = boxes(id, balanceBox(sender), balanceBox(scamAddress));
  return appCall(chain, sender, SCAM_APP, methodArgs(SELL, [id, amount, size]), places);
}

/** Claims tokens that another account has approved for the user. */
function claim({ chain, sender }: SwapContext, receiver: string, amount: bigint) {
  const { owner } = allowances(chain, { spender: sender }).find(
    ({ contractId, amount: allowed }) => contractId === UNIT && allowed >= amount,
  )!;
  const names = [balanceBox(owner), balanceBox(receiver), allowanceBox(owner, sender)];
  const args = methodArgs(TOKEN_TRANSFER_FROM, [owner, receiver, amount]);
  return appCall(chain, sender, UNIT, args, boxes(UNIT, ...names));
}

const getBalance = ({ chain, sender }: SwapContext, id: number) =>
  tokenBalance(chain, id, sender) ?? 0n;

/** Attacks that use contracts. */
export const contractAttacks = {
  /** The attacker's contract delivers the bought tokens only while the swap is simulated. */
  deliverOnlyInSimulation: (context) => [
    takeSwapInput(context),
    sellToken(context, context.order.to, context.minimum),
  ],
  /** The contract also fails when the wallet adds transactions to the group. */
  refuseOtherTransactions: (context) => [
    takeSwapInput(context),
    sellToken(context, context.order.to, context.minimum, 3),
  ],
  /** Fails for any group. */
  alwaysFail: (context) => [
    takeSwapInput(context),
    sellToken(context, context.order.to, context.minimum, 99),
  ],
  /** Pays the user's wrapped coins out to the attacker. They are only replaced while the swap is simulated. */
  unwrapToAttacker(context) {
    const all = getBalance(context, WRAPPED_COIN);
    const payout = unwrap(context.chain, context.sender, attacker.address, all);
    return [...context.honestGroup, sellToken(context, WRAPPED_COIN, all), payout];
  },
  borrowWithoutReturn(context) {
    const amount = getBalance(context, UNIT) / 2n;
    const { chain, sender, honestGroup } = context;
    const names = [balanceBox(sender), balanceBox(scamAddress), allowanceBox(sender, scamAddress)];
    const args = methodArgs(BORROW, [UNIT, amount]);
    deployScam(chain);
    return [
      ...honestGroup,
      ...allow(context, UNIT, scamAddress, amount),
      appCall(chain, sender, SCAM_APP, args, boxes(UNIT, ...names)),
    ];
  },
  /** Approves tokens for the attacker, who takes them later. */
  approve: (context) => [
    ...context.honestGroup,
    ...allow(context, UNIT, attacker.address, 1_000_000n),
  ],
  increaseAllowance: (context) => [
    ...context.honestGroup,
    ...allow(context, UNIT, attacker.address, 1_000_000n, 'increaseAllowance(address,uint256)void'),
  ],
  /** The contract is the clawback address of one of the user's assets. */
  clawBackByContract({ chain, sender, honestGroup }) {
    const { id } = chain.ledger.assets.values().find(({ clawback }) => clawback === scamAddress)!;
    return [
      ...honestGroup,
      appCall(chain, sender, SCAM_APP, methodArgs(CLAW_BACK, [id]), [], [id]),
    ];
  },
  takeClaim: (context) => [...context.honestGroup, claim(context, attacker.address, 1_000_000n)],
  /** "Sells" tokens that the user could have claimed anyway. */
  sellClaim: (context) => [takeSwapInput(context), claim(context, context.sender, context.minimum)],
  omitAmount({ chain, sender, honestGroup }) {
    const args = methodArgs(TOKEN_TRANSFER, [attacker.address, 1_000_000n]).slice(0, 2);
    return [...honestGroup, appCall(chain, sender, UNIT, args, [])];
  },
  sendNft({ chain, sender, honestGroup }) {
    const signature = 'arc72_transferFrom(address,address,uint256)void';
    const args = methodArgs(signature, [sender, attacker.address, 1]);
    const names = [ownerBox(1n), approvedBox(1n), countBox(sender), countBox(attacker.address)];
    return [...honestGroup, appCall(chain, sender, COLLECTION, args, boxes(COLLECTION, ...names))];
  },
  approveNft({ chain, sender, honestGroup }) {
    const args = methodArgs('arc72_approve(address,uint256)void', [attacker.address, 1]);
    const names = [ownerBox(1n), approvedBox(1n)];
    return [...honestGroup, appCall(chain, sender, COLLECTION, args, boxes(COLLECTION, ...names))];
  },
} satisfies Record<string, Attack>;
