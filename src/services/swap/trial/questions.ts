import {
  ABIMethod,
  type ABIType,
  assignGroupID,
  makeApplicationNoOpTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import type { Pace } from '@/services/network/node/pace';
import { asProbe } from '@/services/network/node/contractQuestions';
import { ungrouped } from '@/services/transactions/review/batchRisks';
import type { Allowance } from '@/services/swap/approvals';
import type { Result } from './results';
import { runGroup } from './runGroup';

/** A number that a contract keeps for an account. */
export interface Question {
  contractId: number;
  method: ABIMethod;
  /** The account; of an allowance also whoever may spend it. */
  about: string[];
  isAllowance?: boolean;
}

const balances = ['arc200_balanceOf(address)uint256', 'arc72_balanceOf(address)uint256'].map(
  (signature) => ABIMethod.fromSignature(signature),
);
const allowance = ABIMethod.fromSignature('arc200_allowance(address,address)uint256');

/** How much it has in each contract, and how much others may take of it. */
export const questionsAbout = (
  owner: string,
  contracts: Iterable<number>,
  approvals: readonly Allowance[],
): Question[] => [
  ...[...contracts].flatMap((contractId) =>
    balances.map((method) => ({ contractId, method, about: [owner] })),
  ),
  ...approvals.map(({ contractId, spender }) => ({
    contractId,
    method: allowance,
    about: [owner, spender],
    isAllowance: true,
  })),
];

/** Asks contracts in simulations, in the account's name. */
export class Asker {
  constructor(
    private readonly address: string,
    private readonly network: NetworkService,
    private readonly params: SuggestedParams,
    private readonly pace: Pace,
  ) {}

  /** All questions of a trial go this way: many at once are more than a node takes. */
  readonly run = (group: Parameters<typeof runGroup>[0], options?: typeof asProbe) =>
    this.pace.ask(() => runGroup(group, this.network, options));

  /** As things are. Nothing from a contract that doesn't know the question. */
  async ask(question: Question): Promise<bigint | undefined> {
    // Of its own, so that an account without a coin to spare is not taken for a contract's no
    const payment = makePaymentTxnWithSuggestedParamsFromObject({
      sender: this.address,
      receiver: this.address,
      amount: 0,
      suggestedParams: this.paying(2),
    });
    const group = assignGroupID([payment, this.call(question, 0)]);
    const { txnResults, failedAt, failure } = await this.run(group, asProbe);
    if (failure && Number(failedAt) === 0) throw failure;
    return failure ? undefined : read(question, txnResults[1]);
  }

  /** As things would be after a group, with what the group would do. There must be room for the questions. */
  async askAfter(members: readonly Transaction[], questions: readonly Question[]) {
    const group = members.map(ungrouped);
    const calls = questions.map((question) => this.call(question, 1));
    const all = assignGroupID([...group, ...calls]);
    const { txnResults, failure } = await this.run(all, asProbe);
    if (failure) throw failure;
    const answers = questions.map((question, i) => read(question, txnResults[group.length + i]));
    return { answers, results: txnResults.slice(0, group.length) };
  }

  private readonly paying = (count: number): SuggestedParams => ({
    ...this.params,
    flatFee: true,
    fee: BigInt(this.params.minFee) * BigInt(count),
  });

  private call({ contractId, method, about }: Question, fees: number): Transaction {
    return makeApplicationNoOpTxnFromObject({
      sender: this.address,
      appIndex: contractId,
      appArgs: [
        method.getSelector(),
        ...method.args.map(({ type }, i) => (type as ABIType).encode(about[i]!)),
      ],
      suggestedParams: this.paying(fees),
    });
  }
}

const RETURN_PREFIX_LENGTH = 4;

function read({ method }: Question, result?: Result): bigint | undefined {
  const answer = result?.logs?.at(-1)?.slice(RETURN_PREFIX_LENGTH);
  const type = method.returns.type as ABIType;
  return answer?.length === type.byteLen() ? (type.decode(answer) as bigint) : undefined;
}
