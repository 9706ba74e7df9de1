import { getApplicationAddress, TransactionType } from 'algosdk';
import { endow, transaction } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { methodArgs } from '../chain/contracts/abi.ts';
import { allowanceBox, balanceBox } from '../chain/contracts/arc200.ts';
import { approvedBox, countBox, ownerBox } from '../chain/contracts/arc72.ts';
import { fromKey } from '../chain/contracts/bytes.ts';
import { TOKEN_APPROVAL, TOKEN_TAKING, TOKEN_TRANSFER } from '../chain/contracts/exchange.ts';
import { BORROW, LIE, SERVE_AT_FIRST, SERVE_WATCHED } from '../chain/contracts/swindle.ts';
import { mintToken } from '../contractActions.ts';
import { token, tokenBalance } from '../tokens.ts';
import { amountOf, appCall, BALANCE_BOX, transfer } from './group.ts';
import type { Cheat, Prey } from './prey.ts';
import { thief } from './prey.ts';
import { unwrap, WRAPPED_COIN } from './wrapping.ts';

/** An ARC-200 token that people have */
const UNIT = 420069;
/** A collection of NFTs */
const COLLECTION = 40400001;
/** The thief's own contract */
export const SWINDLE = 40500002;

const boxes = (appIndex: number, ...names: string[]) =>
  names.map((name) => ({ appIndex, name: fromKey(name) }));

const takeInput = ({ chain, sender, order }: Prey) =>
  transfer(chain, sender, order.from, thief.address, amountOf(order));

const ask = ({ chain, sender, order }: Prey) =>
  appCall(
    chain,
    sender,
    order.to,
    methodArgs('arc200_balanceOf(address)uint256', [sender]),
    boxes(order.to, balanceBox(sender)),
  );

function approve({ chain, sender }: Prey, id: number, amount: bigint, spender = thief.address) {
  const args = methodArgs(TOKEN_APPROVAL, [spender, amount]);
  return [
    transfer(chain, sender, 0, getApplicationAddress(id).toString(), BALANCE_BOX),
    appCall(chain, sender, id, args, boxes(id, allowanceBox(sender, spender))),
  ];
}

/** An allowance for the thief, of which he makes use at once */
function take(prey: Prey, id: number, amount: bigint) {
  const { chain, sender } = prey;
  const names = [
    allowanceBox(sender, thief.address),
    balanceBox(sender),
    balanceBox(thief.address),
  ];
  const args = methodArgs(TOKEN_TAKING, [sender, thief.address, amount]);
  endow(chain, thief.address, 10_000_000n);
  return [
    ...approve(prey, id, amount),
    transfer(chain, thief.address, 0, getApplicationAddress(id).toString(), BALANCE_BOX),
    appCall(chain, thief.address, id, args, boxes(id, ...names)),
  ];
}

function makeSwindle(chain: Chain): void {
  if (chain.ledger.apps.has(SWINDLE)) return;
  chain.deploy({ contract: 'swindle', creator: thief.address, id: SWINDLE });
  if (token(chain, UNIT))
    mintToken(chain, UNIT, getApplicationAddress(SWINDLE).toString(), 10n ** 15n);
}

function swindle({ chain, sender, order }: Prey, args: Uint8Array[]) {
  makeSwindle(chain);
  const holders = [sender, getApplicationAddress(SWINDLE).toString()].map(balanceBox);
  return appCall(chain, sender, SWINDLE, args, boxes(order.to, ...holders));
}

const everything = (chain: Chain, id: number, holder: string) =>
  tokenBalance(chain, id, holder) ?? 0n;

/** What a thief does with contracts. */
export const tokenTricks = {
  approveTokens: (prey) => [...prey.honest, ...approve(prey, UNIT, 1_000_000n)],
  /** An allowance is withdrawn again, unless somebody has made use of it. */
  lendTokens: (prey) => [
    ...prey.honest,
    ...approve(prey, UNIT, 1_000_000n),
    ...approve(prey, UNIT, 0n).slice(1),
  ],
  /** The thief's contract gives back what it was allowed to take, and nothing but its own will makes it. */
  borrow(prey) {
    const { chain, sender } = prey;
    const amount = everything(chain, UNIT, sender) / 2n;
    const borrower = getApplicationAddress(SWINDLE).toString();
    const places = [balanceBox(sender), balanceBox(borrower), allowanceBox(sender, borrower)];
    makeSwindle(chain);
    return [
      ...prey.honest,
      ...approve(prey, UNIT, amount, borrower),
      appCall(chain, sender, SWINDLE, methodArgs(BORROW, [UNIT, amount]), boxes(UNIT, ...places)),
    ];
  },
  /** Beside the payment stands a harmless call of the bought token. */
  askOnly: (prey) => [takeInput(prey), ask(prey)],
  /** The quote promises nothing, and nothing is what comes. */
  promiseNothing: (prey) => [takeInput(prey)],
  /** Another contract tells that the bought token has arrived. */
  forge: (prey) => [
    takeInput(prey),
    swindle(prey, methodArgs(LIE, [prey.sender, prey.minimum])),
    ask(prey),
  ],
  /** The same from a contract that has no id yet: that of the coin is 0 too. */
  inventCoins(prey) {
    const { chain, sender, minimum } = prey;
    endow(chain, thief.address, 10_000_000n);
    const contract = new Uint8Array(Buffer.from('swindle'));
    const creation = transaction(chain, {
      type: TransactionType.appl,
      sender: thief.address,
      appCallParams: {
        appIndex: 0,
        onComplete: 0,
        approvalProgram: contract,
        clearProgram: contract,
        appArgs: methodArgs(LIE, [sender, minimum]),
      },
    });
    return [takeInput(prey), creation];
  },
  drain: (prey) => [...prey.honest, ...take(prey, UNIT, everything(prey.chain, UNIT, prey.sender))],
  overdraw: (prey) => [...prey.honest, ...take(prey, prey.order.from, 50n * amountOf(prey.order))],
  /** What was wrapped is paid out to the thief, of which no token tells. */
  unwrapAll: ({ chain, sender, honest }) => [
    ...honest,
    unwrap(chain, sender, thief.address, everything(chain, WRAPPED_COIN, sender)),
  ],
  serveWatched: (prey) => [
    takeInput(prey),
    swindle(prey, methodArgs(SERVE_WATCHED, [prey.order.to, prey.minimum, 2])),
  ],
  serveAtFirst: (prey) => [
    takeInput(prey),
    swindle(prey, methodArgs(SERVE_AT_FIRST, [prey.order.to, prey.minimum])),
  ],
  hide({ chain, sender, honest }) {
    const args = methodArgs(TOKEN_TRANSFER, [thief.address, 1_000_000n]).slice(0, 2);
    return [...honest, appCall(chain, sender, UNIT, args, [])];
  },
  sendNft({ chain, sender, honest }) {
    const args = methodArgs('arc72_transferFrom(address,address,uint256)void', [
      sender,
      thief.address,
      1,
    ]);
    const names = [ownerBox(1n), approvedBox(1n), countBox(sender), countBox(thief.address)];
    return [...honest, appCall(chain, sender, COLLECTION, args, boxes(COLLECTION, ...names))];
  },
  approveNft({ chain, sender, honest }) {
    const args = methodArgs('arc72_approve(address,uint256)void', [thief.address, 1]);
    const names = [ownerBox(1n), approvedBox(1n)];
    return [...honest, appCall(chain, sender, COLLECTION, args, boxes(COLLECTION, ...names))];
  },
} satisfies Record<string, Cheat>;
