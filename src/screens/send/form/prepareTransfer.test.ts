import { person } from '~/devnet/people';
import type { AccountRecord } from '@/services/model/types';
import { NetworkService } from '@/services/network/NetworkService';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { NFTToken } from '@/services/nft/types';
import type { SendAssetOption } from './assetOptions';
import type { Draft } from './draft';
import { prepareTransfer } from './prepareTransfer';
import type { Recipient } from '@/components/recipient/useRecipient';

const account = { id: 'a', address: person('alice').address, type: 'standard' } as AccountRecord;
const bob = person('bob').address;
const recipient: Recipient = {
  text: 'bob.zun',
  address: bob,
  name: 'bob.zun',
  isResolving: false,
  tryAgain: () => {},
};
const coin: SendAssetOption = {
  networkId: 'algorand-mainnet',
  assetId: 0,
  balance: 9_000_000n,
  assetType: 'asa',
  symbol: 'ALGO',
  name: 'ALGO',
  decimals: 6,
};
const nft: NFTToken = {
  contractId: 404,
  tokenId: '0',
  owner: account.address,
  metadata: { name: 'Token #0' },
  isBurned: false,
};
const draft: Draft = {
  account,
  canSend: true,
  recipient,
  note: '',
  option: coin,
  amount: 1_050_000n,
  fee: 1000n,
};

const validate = jest.spyOn(TransactionService, 'validateTransaction');
const estimate = jest.spyOn(TransactionService, 'estimateTransactionCost');
const decimals = jest.spyOn(NetworkService.prototype, 'getDecimals');
const dust: SendAssetOption = {
  networkId: 'zun-mainnet',
  assetId: 402,
  contractId: 402,
  assetType: 'arc200',
  balance: 10n ** 30n,
  decimals: 18,
  symbol: 'DUST',
  name: 'Stardust',
};

beforeEach(() => {
  decimals.mockReset().mockImplementation(async (id) => (id === 402 ? 18 : 6));
  validate.mockReset().mockResolvedValue([]);
  estimate.mockReset().mockResolvedValue({ fee: 2000n, total: 2000n });
});

const unresolved = { ...recipient, address: undefined };

test.each<[message: string, changes: Partial<Draft>, title?: string]>([
  ['Wallet not loaded', { account: null }],
  [
    'Watch accounts are read-only and cannot send transactions. Switch to a standard account to send funds.',
    { canSend: false },
    'Cannot Send from Watch Account',
  ],
  ['Please enter recipient address or name', { recipient: { ...unresolved, text: '' } }],
  ['Name not found', { recipient: { ...unresolved, error: 'Name not found' } }],
  ['Invalid recipient address or name', { recipient: unresolved }],
  [
    'Resolving recipient name...',
    { recipient: { ...unresolved, isResolving: true } },
    'Please wait',
  ],
  ['Please enter a valid amount', { amount: undefined }],
  ['Write a point', { amount: undefined, amountError: 'Write a point' }],
  ['Please enter a valid amount', { amount: 0n, option: undefined }],
  ['Asset not selected', { option: undefined }],
  ['NFT is missing network information', { nft }],
])('rejected before any request: %s', async (message, changes, title = 'Error') => {
  await expect(prepareTransfer({ ...draft, ...changes })).rejects.toMatchObject({ title, message });
  expect(validate).not.toHaveBeenCalled();
});

test('all validation errors are reported together', async () => {
  validate.mockResolvedValue(['Insufficient ASA balance', 'Recipient must opt-in']);
  await expect(prepareTransfer(draft)).rejects.toMatchObject({
    title: 'Transaction Error',
    message: 'Insufficient ASA balance\nRecipient must opt-in',
  });
});

test.each([undefined, 16])(
  'a token is not sent if the chain reports %s decimals instead of the expected ones',
  async (reported) => {
    decimals.mockResolvedValue(reported);
    const sent = prepareTransfer({ ...draft, option: dust });
    await expect(sent).rejects.toThrow(/^How DUST is divided/);
  },
);

const parties = { from: account.address, to: bob, note: undefined };

test.each<{ name: string; changes: Partial<Draft>; request: object; confirmation: object }>([
  {
    name: 'a coin',
    changes: { note: 'Lunch' },
    request: { note: 'Lunch', amount: 1_050_000n, assetType: 'zun', networkId: 'algorand-mainnet' },
    confirmation: {
      amount: '1.05',
      assetSymbol: 'ALGO',
      assetType: 'zun',
      assetDecimals: 6,
      note: 'Lunch',
      networkId: 'algorand-mainnet',
    },
  },
  {
    name: 'an ARC-200 token of 18 decimals',
    changes: {
      option: dust,
      amount: 1_234_567_890_123_456_789_012_345n,
      mappingId: 'dust',
    },
    request: {
      amount: 1_234_567_890_123_456_789_012_345n,
      assetType: 'arc200',
      contractId: 402,
      networkId: 'zun-mainnet',
    },
    confirmation: {
      amount: '1234567.890123456789012345',
      assetSymbol: 'DUST',
      assetType: 'arc200',
      assetId: 402,
      contractId: 402,
      assetDecimals: 18,
      mappingId: 'dust',
      networkId: 'zun-mainnet',
    },
  },
  {
    name: 'an NFT',
    changes: { nft: { ...nft, networkId: 'zun-mainnet' } },
    request: {
      amount: 0n,
      assetType: 'arc72',
      contractId: 404,
      tokenId: 0n,
      networkId: 'zun-mainnet',
    },
    confirmation: {
      amount: '1',
      assetSymbol: 'Token #0',
      assetType: 'arc72',
      assetDecimals: 0,
      contractId: 404,
      tokenId: '0',
      nftToken: { ...nft, networkId: 'zun-mainnet' },
      networkId: 'zun-mainnet',
    },
  },
])(
  '$name: the confirmation gets the same values that were validated',
  async ({ changes, request, confirmation }) => {
    const confirmed = await prepareTransfer({ ...draft, ...changes });
    expect(validate).toHaveBeenCalledWith({ ...parties, ...request }, account);
    expect(confirmed).toEqual({
      recipient: bob,
      recipientName: 'bob.zun',
      fromAccount: account,
      estimatedFee: 2000,
      ...confirmation,
    });
  },
);

test('a recipient name that only a link claims is not passed to the confirmation', async () => {
  const named = { ...recipient, name: undefined, unverifiedName: 'Alice’s savings' };
  expect((await prepareTransfer({ ...draft, recipient: named })).recipientName).toBeUndefined();
  const own = { ...recipient, name: undefined, label: 'Savings' };
  expect((await prepareTransfer({ ...draft, recipient: own })).recipientName).toBe('Savings');
});

test('if the fee cannot be estimated again, the confirmation gets the one last shown', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  estimate.mockRejectedValue(new Error('No connection'));
  expect((await prepareTransfer(draft)).estimatedFee).toBe(1000);
});
