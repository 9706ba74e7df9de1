import { formatAddress } from '@/services/network/names/addressDisplay';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import type { NetworkId } from '@/services/network/networks';
import type { NodeAccount } from '@/services/network/node/accounts';
import type { NetworkService } from '@/services/network/NetworkService';
import { toBaseUnits } from '@/utils/numbers/decimalAmount';
import { formatExactCoins } from '@/utils/numbers/formatting';
import { quoteText } from '@/utils/sanitizeText';

/** The sender of a refused transaction, as needed to explain the refusal. Plain data, as routes contain it. */
export interface Payer {
  address: string;
  networkId: NetworkId;
  /** In base units. Only set if the reason of the refusal doesn't contain it. */
  minBalance?: number;
}

/** Never rejects. */
export async function readPayer(
  network: NetworkService,
  address: string,
  reason: string,
): Promise<Payer> {
  const payer = { address, networkId: network.getCurrentNetworkId() };
  if (!reason.includes('overspend')) return payer;
  return network.getNodeAccount(address, { holdings: false }).then(
    ({ minBalance }) => ({ ...payer, minBalance: Number(minBalance) }),
    () => payer,
  );
}

type Explanation = string | ((match: RegExpMatchArray, payer?: Payer) => string);

/** For example after an earlier rekey has gone through between the authorisation and the submission. */
export const OTHER_KEY = /should have been authorized by/;

export const isLeaseTaken = (refusal = '') => /overlapping lease/.test(refusal);

const INSUFFICIENT_BALANCE = 'There is not enough in the account for the amount and the fee.';

const LATER = 'Try again in a while.';

/** Only describes the node, whatever it was sent. */
const NODE_UNAVAILABLE = /reached capacity|shutting down|no pending block/i;

/**
 * The error messages of nodes, their explanation for the user, and what to do if nothing was sent. The first match applies.
 */
const explanations: [nodeMessage: RegExp, explanation: Explanation, advice?: string][] = [
  [
    /overspend \(account (\w+), .*/,
    ([details, address], payer) => {
      if (payer && payer.address !== address) return `${formatAddress(address!)} has too little.`;
      // Each on its own: a single expression for both would take minutes for some texts
      const held = readCoins(/MicroAlgos:(\S+)/.exec(details));
      const spent = readCoins(/tried to spend (\S+)\)/.exec(details));
      if (payer?.minBalance === undefined || held === undefined || spent === undefined)
        return INSUFFICIENT_BALANCE;
      const minBalance = BigInt(payer.minBalance);
      const missing = spent - held + minBalance;
      return missingCoinsText(missing, minBalance, payer.networkId);
    },
  ],
  [/overspend/, INSUFFICIENT_BALANCE],
  [
    /account (\w+) balance (\d+) below min (\d+)/,
    ([, address, held, minimum], payer) =>
      explainBelowMinimum(address!, BigInt(minimum!) - BigInt(held!), BigInt(minimum!), payer),
  ],
  [
    /must optin(?:, asset \d+ missing from (\w+))?/,
    ([, address], payer) =>
      payer && payer.address === address
        ? 'Your account has not added this asset. Add it first.'
        : 'The recipient has not added this asset to their account. Ask them to add it first.',
  ],
  [
    /underflow on subtracting|asset \d+ missing from/,
    'There is not enough of this asset in the account.',
  ],
  [/asset \d+ not present in account/, 'The account does not hold this asset any more.'],
  [/not zero \(\d+\) after closing/, 'The account holds more of this asset than was shown.'],
  [/in allocating account/, 'This account created the asset, so it can’t be removed from it.'],
  [/asset (\d+ )?does not exist/, 'This asset doesn’t exist any more.'],
  [/asset \d+ frozen/, 'This asset is frozen and can’t be moved at the moment.'],
  [/txgroup (had|with) \S+ (in )?fees/, 'Its fee is lower than the least that the network takes.'],
  [/fee \S+ below threshold/, 'The network is busy and asks for a higher fee by now.', LATER],
  [
    /overlapping lease/,
    'An equal one seems to have been sent a short while ago, perhaps from another phone. To send another, change its amount a little or wait an hour.',
  ],
  [NODE_UNAVAILABLE, 'The network is busy.', LATER],
  [
    /txn dead.*/,
    ([message]) =>
      isTooEarly(message) ? 'The network is behind.' : 'It took too long and has expired.',
    LATER,
  ],
  [OTHER_KEY, 'Another key signs for this account by now.', 'Try again.'],
  [/application \(\d+\) that does not exist/, 'This application doesn’t exist.'],
  [/box not found/, 'The application has no such box.'],
  [/logic eval error|rejected by ApprovalProgram/, 'The contract refused it.'],
  [/last voting round in the past/, 'These participation keys have expired.'],
  [/first voting round beyond/, 'These participation keys are not valid yet.', LATER],
  [/empty field StateProofPK/, 'The request lacks the state proof key, which the network needs.'],
  [
    /status of non-participating account/,
    'This account has given up taking part in consensus for good.',
  ],
];

/** Nodes write 12250000 base units as "12.250000A", and older ones as "{Raw:12250000}" or "{12250000}". */
function readCoins(match: RegExpExecArray | null): bigint | undefined {
  const [, older, amount, unit = ''] =
    /^(?:\{(?:Raw:)?(\d+)\}|([\d.]+)(uA|mA|A))$/.exec(match?.[1] ?? '') ?? [];
  return toBaseUnits(older ?? amount ?? '', { mA: 3, A: 6 }[unit] ?? 0);
}

function explainBelowMinimum(
  address: string,
  missing: bigint,
  minBalance: bigint,
  payer?: Payer,
): string {
  return payer?.address === address
    ? missingCoinsText(missing, minBalance, payer.networkId)
    : `Every account has to keep a minimum balance, and ${formatAddress(address)} would be ${formatExactCoins(missing)} short of it.`;
}

function missingCoinsText(missing: bigint, minBalance: bigint, networkId: NetworkId): string {
  const format = (coins: bigint) => formatCoinsWithSymbol(coins, networkId, formatExactCoins);
  return `Your account lacks ${format(missing)} for this and for the minimum balance of ${format(minBalance)} that it has to keep.`;
}

/** Undefined if the account can pay the cost and still keep its minimum balance. */
export function explainMissingCoins(
  { amount, minBalance }: Pick<NodeAccount, 'amount' | 'minBalance'>,
  cost: bigint,
  networkId: NetworkId,
): string | undefined {
  const missing = cost + minBalance - amount;
  return missing > 0n ? missingCoinsText(missing, minBalance, networkId) : undefined;
}

/** Keeps a malicious node from showing a long text that looks like one of the wallet's own. */
const MAX_QUOTE_LENGTH = 120;

/** A node that is behind the others refuses what is only valid from a later round on. */
function isTooEarly(message: string): boolean {
  const [, round, firstValid] = message.match(/txn dead: round (\d+) outside of (\d+)/) ?? [];
  return Number(round) < Number(firstValid);
}

/**
 * Whether a refusal tells that a transaction can't go through. Nodes check the fee, their capacity and the round before they
 * look whether they already have it, so such a refusal doesn't prove that nobody has.
 */
export const isFinalRefusal = (message = ''): boolean =>
  !!message &&
  !/below threshold/.test(message) &&
  !NODE_UNAVAILABLE.test(message) &&
  !isTooEarly(message);

/** Explains to the user why a transaction was refused. */
export function explainRefusal(message: string, payer?: Payer): string {
  const advice = findExplanation(message)?.[2];
  const state = isFinalRefusal(message) ? 'Nothing was sent.' : 'It will not be sent twice.';
  return [explainNodeMessage(message, payer), advice, state].filter(Boolean).join(' ');
}

/** Explains a node's error message, or quotes it if it isn't known. */
export function explainNodeMessage(message: string, payer?: Payer): string {
  const [nodeMessage, explanation] = findExplanation(message) ?? [];
  if (!nodeMessage || !explanation)
    return `The network refused it and said: ${quoteText(message, MAX_QUOTE_LENGTH)}.`;
  return typeof explanation === 'string'
    ? explanation
    : explanation(message.match(nodeMessage)!, payer);
}

const findExplanation = (message: string) =>
  explanations.find(([nodeMessage]) => nodeMessage.test(message));
