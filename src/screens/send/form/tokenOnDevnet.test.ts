import { person } from '~/devnet/people';
import { tokenBalance } from '~/devnet/tokens';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';

const STARDUST = 40200001;
const { running, account } = walletOnDevnet('alice');
const bob = person('bob').address;

test('every digit of an ARC-200 amount arrives, from the typed text to the chain', async () => {
  const { zun } = running.devnet.world.chains;
  const { MultiNetworkBalanceService } =
    await import('@/services/network/balances/multiNetworkBalance');
  const { TransactionService } = await import('@/services/transactions/TransactionService');
  const { toSigningRequest } = await import('@/screens/signing/confirmation/transferRequest');
  const { toBaseUnits } = await import('@/utils/numbers/decimalAmount');
  const { listOptions } = await import('./assetOptions');
  const { prepareTransfer } = await import('./prepareTransfer');
  const alice = account('alice');
  const before = tokenBalance(zun, STARDUST, bob)!;

  const { assets: rows } = await MultiNetworkBalanceService.getAggregatedBalance(alice.address);
  const requested = { assetId: STARDUST, networkId: 'zun-mainnet' } as const;
  const [option] = listOptions(requested, 'zun-mainnet', { rows, mappings: [] }).options;
  const recipient = { text: bob, address: bob, isResolving: false, tryAgain: () => {} };
  const amount = toBaseUnits('1234567.890123456789012345', option!.decimals);
  const confirmed = await prepareTransfer({
    account: alice,
    canSend: true,
    recipient,
    note: '',
    fee: 0n,
    option,
    amount,
  });
  const { transferParams } = toSigningRequest(confirmed, 'zun-mainnet');
  await TransactionService.sendTransaction(transferParams!, alice, PIN);

  expect(tokenBalance(zun, STARDUST, bob)! - before).toBe(1_234_567_890_123_456_789_012_345n);
});
