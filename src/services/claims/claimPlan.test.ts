/*
 * Checks how many claims go into one group and how many extra payments are passed to the cost
 * estimate. The estimate and the indexer are mocked, so the counts come from the planning itself.
 */
import { LodanApiService } from '@/services/network/api/lodan';
import { Arc200TransactionService } from '@/services/transactions/create/Arc200TransactionService';
import { person } from '~/devnet/people';
import type { ClaimableItem } from './claimableItem';
import { planClaims } from './claimPlan';

const { address } = person('alice');
/**
 * Items with nothing but a contract id, hence the cast.
 */
const claims = (...contractIds: number[]) =>
  contractIds.map((contractId) => ({ contractId })) as ClaimableItem[];
const upTo = (count: number) => Array.from({ length: count }, (_, i) => i + 1);
/**
 * Three tokens, 21 different tokens, and 21 claims of the one token 7.
 */
const [few, many, ofOne] = [claims(1, 2, 3), claims(...upTo(21)), claims(...upTo(21).fill(7))];

let estimate: jest.SpyInstance;
beforeEach(() => {
  estimate = jest.spyOn(Arc200TransactionService, 'estimateClaimCost');
  estimate.mockResolvedValue({ total: 5n });
});

// Claims and payments together may reach 16. With no token held, 8 + 8 fits and 9 + 9 doesn't;
// with five held, 10 + 5 fits and 11 + 6 doesn't. Claims of a single new token need one payment,
// so 15 + 1 fits.
test.each([
  ['tokens that the recipient lacks', many, [], 8, 8],
  ['ten that the recipient holds', claims(...upTo(10)), upTo(10), 10, 0],
  ['some held and some not', many, upTo(5), 10, 5],
  ['one token that the recipient lacks', ofOne, [], 15, 1],
  ['one token that the recipient holds', ofOne, [7], 16, 0],
  ['a few, before there is a recipient', few, undefined, 3, 3],
])('as many claims as fit go into one group: %s', async (_, items, held, count, payments) => {
  const rows = held?.map((contractId) => ({ assetType: 'arc200', contractId, balance: '1' }));
  jest
    .spyOn(LodanApiService.prototype, 'getAllAccountAssets')
    .mockResolvedValue((rows ?? []) as never);
  // An empty list is truthy and still passes the address; undefined stands for no recipient.
  const plan = await planClaims(items, held && address);
  expect(plan).toEqual({ count, fee: 5n });
  expect(estimate).toHaveBeenCalledWith(count, payments, 'zun-mainnet');
});

test('the fee is the lowest possible one if the network can’t be reached', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  estimate.mockRejectedValue(new Error('No connection'));
  // Three claims at the minimum fee of 1000 each.
  expect(String((await planClaims(few, undefined)).fee)).toBe('3000');
});
