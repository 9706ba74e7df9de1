/** A node's refusal of a transaction, with the same message as a real node. */
export class Refusal extends Error {
  override name = 'Refusal';
}

/** An amount of coins as nodes write it in their messages, for example "12.250000A", "431.008mA" or "7uA". */
export function coinText(amount: bigint): string {
  if (amount === 0n) return '0.0A';
  const [digits, unit] = amount < 1_000n ? [0, 'uA'] : amount < 1_000_000n ? [3, 'mA'] : [6, 'A'];
  const size = 10n ** BigInt(digits);
  const fraction = amount % size;
  return `${amount / size}${fraction ? `.${String(fraction).padStart(digits, '0')}` : ''}${unit}`;
}
