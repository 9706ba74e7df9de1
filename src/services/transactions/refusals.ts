import { formatAddress } from '@/services/network/names/addressDisplay';
import { getNetworkConfig } from '@/services/network/networks';
import type { NetworkService } from '@/services/network/NetworkService';
import { toDecimalText } from '@/utils/numbers/decimalAmount';
import { sanitizeText } from '@/utils/sanitizeText';

/** Whoever sends: what they lack can be told as that. Plain data, so a route may carry it. */
export interface Payer {
  address: string;
  /** What the network's coin is called. */
  coin: string;
  /** Base units that the account has to keep, where `reason` doesn't say it. */
  keeps?: number;
}

/** Who a refusal is told to. Never fails. */
export async function readPayer(
  network: NetworkService,
  address: string,
  reason: string,
): Promise<Payer> {
  const payer = { address, coin: getNetworkConfig(network.getCurrentNetworkId()).nativeToken };
  if (!reason.includes('overspend')) return payer;
  return network.getNodeAccount(address, { holdings: false }).then(
    ({ minBalance }) => ({ ...payer, keeps: Number(minBalance) }),
    () => payer,
  );
}

type Meaning = string | ((found: RegExpMatchArray, payer?: Payer) => string);

const TOO_LITTLE = 'There is not enough in the account for the amount and the fee.';

/** What nodes say when they refuse a transaction, and what it means for whoever sent it. */
const reasons: [words: RegExp, meaning: Meaning][] = [
  [
    /overspend \(account (\w+), .*?MicroAlgos:\{Raw:(\d+)\}.*tried to spend \{(?:Raw:)?(\d+)\}/,
    ([, address, held, spent], payer) => {
      if (payer && payer.address !== address) return `${formatAddress(address!)} has too little.`;
      if (payer?.keeps === undefined) return TOO_LITTLE;
      return explainLack(BigInt(spent!) - BigInt(held!) + BigInt(payer.keeps), payer.coin);
    },
  ],
  [/overspend/, TOO_LITTLE],
  [
    /account (\w+) balance (\d+) below min (\d+)/,
    ([, address, held, least], payer) => lacking(address!, BigInt(least!) - BigInt(held!), payer),
  ],
  [
    /must optin(?:, asset \d+ missing from (\w+))?/,
    ([, address], payer) =>
      payer && payer.address === address
        ? 'Your account has not added this asset. Add it first, then try again.'
        : 'The recipient has not added this asset to their account. Ask them to add it, then try again.',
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
  [/txgroup had \d+ in fees/, 'Its fee is lower than the least that the network takes.'],
  [
    /fee \d+ below threshold/,
    'The network is busy and asks for a higher fee by now. Try again later.',
  ],
  [
    /overlapping lease/,
    'An equal one seems to have been sent a short while ago, perhaps from another phone. To send another, change its amount a little or wait an hour.',
  ],
  [/reached capacity/, 'The network is busy. Try again in a while.'],
  [/txn dead/, 'It took too long and has expired. Try again.'],
  [
    /should have been authorized by/,
    'Another key signs for this account by now. Refresh your accounts, then try again.',
  ],
  [/application \(\d+\) that does not exist/, 'This application doesn’t exist.'],
  [/box not found/, 'The application has no such box.'],
  [/logic eval error|rejected by ApprovalProgram/, 'The contract refused it.'],
  [/last voting round in the past/, 'These participation keys have expired.'],
  [/first voting round beyond/, 'These participation keys are not valid yet. Try again later.'],
  [/empty field StateProofPK/, 'The request lacks the state proof key, which the network needs.'],
  [
    /status of non-participating account/,
    'This account has given up taking part in consensus for good.',
  ],
];

function lacking(address: string, amount: bigint, payer?: Payer): string {
  return payer?.address === address
    ? explainLack(amount, payer.coin)
    : `Every account has to keep a minimum balance, and ${formatAddress(address)} would be ${toDecimalText(amount, 6)} short of it.`;
}

export function explainLack(amount: bigint, coin: string): string {
  const missing = `${toDecimalText(amount, 6)} ${coin}`;
  return `Your account lacks ${missing} for this, with what it has to keep. Receive ${missing} first.`;
}

/** A stranger's words must not pass for the wallet's own. */
const LONGEST_QUOTATION = 120;

/** For people, from the message of a refused transaction. */
export const explainRefusal = (message: string, payer?: Payer): string =>
  `${meaningOf(message, payer)} Nothing was sent.`;

/** What a node's answer means; one that is not known is quoted. */
export function meaningOf(message: string, payer?: Payer): string {
  for (const [words, meaning] of reasons) {
    const found = message.match(words);
    if (found) return typeof meaning === 'string' ? meaning : meaning(found, payer);
  }
  return `The network refused it and said: “${sanitizeText(message, LONGEST_QUOTATION)}”.`;
}
