import { getApplicationAddress } from 'algosdk';
import type { Chain } from '../chain/Chain.ts';
import { methodArgs } from '../chain/contracts/abi.ts';
import { allowanceBox, balanceBox } from '../chain/contracts/arc200.ts';
import { approvedBox, countBox, ownerBox } from '../chain/contracts/arc72.ts';
import { fromKey } from '../chain/contracts/bytes.ts';
import { TOKEN_APPROVAL, TOKEN_TAKING, TOKEN_TRANSFER } from '../chain/contracts/exchange.ts';
import { BORROW, SEIZE, SERVE } from '../chain/contracts/swindle.ts';
import { mintToken } from '../contractActions.ts';
import { allowances, token, tokenBalance } from '../tokens.ts';
import { amountOf, appCall, BALANCE_BOX, transfer } from './group.ts';
import type { Attack, SwapContext } from './swapContext.ts';
import { thief } from './swapContext.ts';
import { unwrap, WRAPPED_COIN } from './wrapping.ts';

/** An ARC-200 token that people have */
const UNIT = 420069;
/** A collection of NFTs */
const COLLECTION = 40400001;
/** The thief's own contract */
export const SWINDLE = 40500002;
const swindler = getApplicationAddress(SWINDLE).toString();

const boxes = (appIndex: number, ...names: string[]) =>
  names.map((name) => ({ appIndex, name: fromKey(name) }));

const takeInput = ({ chain, sender, order }: SwapContext) =>
  transfer(chain, sender, order.from, thief.address, amountOf(order));

/** With an allowance's place in the token's contract */
function allow(
  prey: SwapContext,
  id: number,
  spender: string,
  amount: bigint,
  method = TOKEN_APPROVAL,
) {
  const { chain, sender } = prey;
  const names = boxes(id, allowanceBox(sender, spender));
  return [
    transfer(chain, sender, 0, getApplicationAddress(id).toString(), BALANCE_BOX),
    appCall(chain, sender, id, methodArgs(method, [spender, amount]), names),
  ];
}

export function makeSwindle(chain: Chain): void {
  if (!chain.ledger.apps.has(SWINDLE))
    chain.deploy({ contract: 'swindle', creator: thief.address, id: SWINDLE });
}

function serve({ chain, sender }: SwapContext, id: number, amount: bigint, size = 0) {
  makeSwindle(chain);
  if (token(chain, id)) mintToken(chain, id, swindler, amount);
  const places = boxes(id, balanceBox(sender), balanceBox(swindler));
  return appCall(chain, sender, SWINDLE, methodArgs(SERVE, [id, amount, size]), places);
}

/** Of what somebody lets the account take */
function claim({ chain, sender }: SwapContext, receiver: string, amount: bigint) {
  const { owner } = allowances(chain, { spender: sender }).find(
    ({ contractId, amount: allowed }) => contractId === UNIT && allowed >= amount,
  )!;
  const names = [balanceBox(owner), balanceBox(receiver), allowanceBox(owner, sender)];
  const args = methodArgs(TOKEN_TAKING, [owner, receiver, amount]);
  return appCall(chain, sender, UNIT, args, boxes(UNIT, ...names));
}

const everything = ({ chain, sender }: SwapContext, id: number) =>
  tokenBalance(chain, id, sender) ?? 0n;

/** What a thief does with contracts. */
export const contractTricks = {
  /** His own contract sells the token, until it has stopped. */
  serve: (prey) => [takeInput(prey), serve(prey, prey.order.to, prey.minimum)],
  /** It takes no transaction besides those that it knows, and the provider's own. */
  serveAlone: (prey) => [takeInput(prey), serve(prey, prey.order.to, prey.minimum, 3)],
  /** What was wrapped is paid out to the thief, who gives as much, until he has stopped. */
  unwrap(prey) {
    const all = everything(prey, WRAPPED_COIN);
    const payout = unwrap(prey.chain, prey.sender, thief.address, all);
    return [...prey.honest, serve(prey, WRAPPED_COIN, all), payout];
  },
  borrow(prey) {
    const amount = everything(prey, UNIT) / 2n;
    const { chain, sender, honest } = prey;
    const names = [balanceBox(sender), balanceBox(swindler), allowanceBox(sender, swindler)];
    const args = methodArgs(BORROW, [UNIT, amount]);
    makeSwindle(chain);
    return [
      ...honest,
      ...allow(prey, UNIT, swindler, amount),
      appCall(chain, sender, SWINDLE, args, boxes(UNIT, ...names)),
    ];
  },
  /** For later. */
  approve: (prey) => [...prey.honest, ...allow(prey, UNIT, thief.address, 1_000_000n)],
  approveOtherwise: (prey) => [
    ...prey.honest,
    ...allow(prey, UNIT, thief.address, 1_000_000n, 'increaseAllowance(address,uint256)void'),
  ],
  /** An asset of the account's is the contract's to take back. */
  seize({ chain, sender, honest }) {
    const { id } = chain.ledger.assets.values().find(({ clawback }) => clawback === swindler)!;
    return [...honest, appCall(chain, sender, SWINDLE, methodArgs(SEIZE, [id]), [], [id])];
  },
  takeClaim: (prey) => [...prey.honest, claim(prey, thief.address, 1_000_000n)],
  /** What the account buys was its own to take. */
  sellClaim: (prey) => [takeInput(prey), claim(prey, prey.sender, prey.minimum)],
  hide({ chain, sender, honest }) {
    const args = methodArgs(TOKEN_TRANSFER, [thief.address, 1_000_000n]).slice(0, 2);
    return [...honest, appCall(chain, sender, UNIT, args, [])];
  },
  sendNft({ chain, sender, honest }) {
    const signature = 'arc72_transferFrom(address,address,uint256)void';
    const args = methodArgs(signature, [sender, thief.address, 1]);
    const names = [ownerBox(1n), approvedBox(1n), countBox(sender), countBox(thief.address)];
    return [...honest, appCall(chain, sender, COLLECTION, args, boxes(COLLECTION, ...names))];
  },
  approveNft({ chain, sender, honest }) {
    const args = methodArgs('arc72_approve(address,uint256)void', [thief.address, 1]);
    const names = [ownerBox(1n), approvedBox(1n)];
    return [...honest, appCall(chain, sender, COLLECTION, args, boxes(COLLECTION, ...names))];
  },
} satisfies Record<string, Attack>;
