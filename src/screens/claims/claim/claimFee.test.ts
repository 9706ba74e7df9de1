import type { ClaimableItem } from '@/services/claims/claimableItem';
import { firstToFit } from '@/services/claims/firstToFit';
import { Arc200TransactionService } from '@/services/transactions/create/Arc200TransactionService';
import { estimateFee } from './claimFee';

const claims = (...contractIds: number[]) =>
  contractIds.map((contractId) => ({ contractId })) as ClaimableItem[];

test('a network that gives no answer leaves the least that claims can cost', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  jest
    .spyOn(Arc200TransactionService, 'estimateClaimCost')
    .mockRejectedValue(new Error('No connection'));
  expect(String((await estimateFee(claims(1, 2), undefined)).total)).toBe('2000');
});

test.each([
  ['tokens of their own', claims(...Array.from({ length: 21 }, (_, i) => i)), 8],
  ['one token', claims(...Array.from({ length: 21 }, () => 7)), 15],
  ['few', claims(1, 2, 3), 3],
])('of claims of %s as many go together as fit', (_, items, count) => {
  expect(firstToFit(items)).toEqual(items.slice(0, count));
});
