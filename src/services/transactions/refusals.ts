/** What nodes say when they refuse a transaction, and what it means for whoever sent it. */
const reasons: [words: RegExp, meaning: string][] = [
  [/overspend/, 'There is not enough in the account for the amount and the fee.'],
  [
    /balance \d+ below min/,
    'Every account has to keep a minimum balance, and one would be left with less. Send a little less or, to a new account, more.',
  ],
  [
    /must optin/,
    'The recipient has not added this asset to their account. Ask them to add it, then try again.',
  ],
  [/underflow on subtracting/, 'There is not enough of this asset in the account.'],
  [/not zero \(\d+\) after closing/, 'The account holds more of this asset than was shown.'],
  [/asset \d+ frozen/, 'This asset is frozen and can’t be moved at the moment.'],
  [/fee \d+ below threshold/, 'The network asks for a higher fee by now. Try again.'],
  [/txn dead/, 'It took too long and has expired. Try again.'],
  [
    /should have been authorized by/,
    'Another key signs for this account by now. Refresh your accounts, then try again.',
  ],
  [/logic eval error|rejected by ApprovalProgram/, 'The contract refused it.'],
];

/** For people, from the message of a refused transaction. */
export function explainRefusal(message: string): string {
  const [, meaning = message] = reasons.find(([words]) => words.test(message)) ?? [];
  return `${meaning} Nothing was sent.`;
}
