import { person } from '~/devnet/people';
import type { AccountRecord } from '@/services/model/types';
import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import type { TransactionConfirmationRouteParams } from '@/navigation/routes';
import { toResultParams } from './transferOutcome';
import { formatTotal, previewTransfer, toSigningRequest } from './transferRequest';

const coins: TransactionConfirmationRouteParams = {
  recipient: ' BOB ',
  amount: '1.5',
  assetSymbol: 'ZUN',
  assetType: 'zun',
  assetDecimals: 6,
  estimatedFee: 1000,
  fromAccount: { address: 'ALICE' } as AccountRecord,
};
const asset = { assetType: 'asa', assetId: 7, assetDecimals: 2 } as const;
const nft = { assetType: 'arc72', amount: '1', assetDecimals: 0, contractId: 9 } as const;

test.each([
  [{ amount: '0.000249' }, 'zun_transfer', 249n, '0.001249'],
  [{ amount: '1.1234567' }, 'zun_transfer', 1_123_456n, '1.124456'],
  [{ amount: '1.005', assetDecimals: 0 }, 'zun_transfer', 1_005_000n, '1.006000'],
  [{ ...asset, amount: '12.34' }, 'asa_transfer', 1234n, undefined],
  [{ ...asset, amount: '12', assetDecimals: 0 }, 'asa_transfer', 12n, undefined],
  [
    { assetType: 'arc200', contractId: 9, amount: '90071992547409931', assetDecimals: 18 },
    'arc200_transfer',
    90071992547409931n * 10n ** 18n,
    undefined,
  ],
  [{ ...nft, tokenId: '0' }, 'arc72_transfer', 0n, undefined],
] as const)('%j is signed as %s of %s base units', (transfer, type, amount, total) => {
  const params = { ...coins, ...transfer };
  expect(toSigningRequest(params, 'algorand-mainnet')).toMatchObject({
    type,
    transferParams: {
      from: 'ALICE',
      to: 'BOB',
      amount,
      networkId: 'algorand-mainnet',
      ...('tokenId' in transfer && { tokenId: 0n }),
    },
  });
  expect(formatTotal(params)).toBe(total);
});

test.each([
  ['a coin', {}, 10_000],
  ['an asset', asset, 10_000],
  // Two transactions, and the payment for the box of a new holder
  ['a contract token', { assetType: 'arc200', contractId: 9 }, 48_500],
  ['an NFT', nft, 48_500],
] as const)('warns of an unusually high fee for %s', (_, transfer, highest) => {
  const { address } = person('alice');
  const parties = { fromAccount: { address } as AccountRecord, recipient: person('bob').address };
  const isUnusual = (estimatedFee: number) => {
    const shown = { ...coins, ...transfer, ...parties, estimatedFee };
    const { items } = reviewTransactions(previewTransfer(shown, 'zun-mainnet'), address);
    return items.some(({ risks }) => risks.some(({ title }) => title === 'Unusually high fee'));
  };
  expect([highest, highest + 1].map(isUnusual)).toEqual([false, true]);
});

test('an invalid amount throws', () => {
  expect(() => toSigningRequest({ ...coins, amount: '1,000' }, 'zun-mainnet')).toThrow(
    'Invalid amount',
  );
});

describe('the result of a transfer', () => {
  const ended = (status: SendOutcome['status'], isEarlier?: true) => ({
    outcome: { status, transactionId: 'ID', isEarlier },
  });

  test.each([
    ['sent', ended('pending'), { isSuccess: true, transactionId: 'ID' }],
    ['refused', ended('refused'), { transactionId: undefined }],
    ['expired', ended('expired'), { transactionId: undefined }],
    ['sent earlier', ended('confirmed', true), { transactionId: 'ID' }],
    ['unknown', ended('unknown'), { transactionId: 'ID' }],
    ['never submitted', { error: new Error('Lost') }, { errorMessage: 'Lost' }],
    ['without an id', {}, { errorMessage: 'Transaction failed' }],
  ])('%s', (_, outcome, expected) => {
    const result = toResultParams(coins, 'zun-mainnet', 'bob.zun', outcome);
    expect(result).toMatchObject({
      isSuccess: false,
      ...('outcome' in outcome && outcome),
      ...expected,
    });
  });
});
