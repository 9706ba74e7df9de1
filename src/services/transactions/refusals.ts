import { formatAddress } from '@/services/network/names/addressDisplay';
import { toDecimalText } from '@/utils/numbers/decimalAmount';
import { sanitizeText } from '@/utils/sanitizeText';

/** Whoever sends: what they lack can be told as that. */
export interface Payer {
  address: string;
  /** What the network's coin is called. */
  coin: string;
}

type Meaning = string | ((found: RegExpMatchArray, payer?: Payer) => string);

/** What nodes say when they refuse a transaction, and what it means for whoever sent it. */
const reasons: [words: RegExp, meaning: Meaning][] = [
  [
    /overspend \(account (\w+), .*?MicroAlgos:\{Raw:(\d+)\}.*tried to spend \{(?:Raw:)?(\d+)\}/,
    ([, address, held, spent], payer) => lacking(address!, BigInt(spent!) - BigInt(held!), payer),
  ],
  [/overspend/, 'There is not enough in the account for the amount and the fee.'],
  [
    /account (\w+) balance (\d+) below min (\d+)/,
    ([, address, held, least], payer) => lacking(address!, BigInt(least!) - BigInt(held!), payer),
  ],
  [
    /must optin/,
    'The recipient has not added this asset to their account. Ask them to add it, then try again.',
  ],
  [/underflow on subtracting/, 'There is not enough of this asset in the account.'],
  [/not zero \(\d+\) after closing/, 'The account holds more of this asset than was shown.'],
  [/in allocating account/, 'This account created the asset, so it can’t be removed from it.'],
  [/asset \d+ does not exist/, 'This asset doesn’t exist any more.'],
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
  [/txn dead/, 'It took too long and has expired. Try again.'],
  [
    /should have been authorized by/,
    'Another key signs for this account by now. Refresh your accounts, then try again.',
  ],
  [/logic eval error|rejected by ApprovalProgram/, 'The contract refused it.'],
];

function lacking(address: string, amount: bigint, payer?: Payer): string {
  const missing = toDecimalText(amount, 6);
  return payer?.address === address
    ? `Your account lacks ${missing} ${payer.coin} for this, with what it has to keep. Receive ${missing} ${payer.coin} first.`
    : `Every account has to keep a minimum balance, and ${formatAddress(address)} would be ${missing} short of it.`;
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
