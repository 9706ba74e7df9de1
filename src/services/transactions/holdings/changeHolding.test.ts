import { createAsset, mintCoins } from '~/devnet/actions';
import { ledgerAccount } from '~/devnet/ledger/algorandApp';
import { person } from '~/devnet/people';
import { ledgerOnDevnet } from '~/tests/support/ledgerOnDevnet';
import type { SigningCallbacks } from '@/services/transactions/types';

const { services, device, waitForPrompt, running } = ledgerOnDevnet();
const { address } = ledgerAccount(0);
const algorand = 'algorand-mainnet';
const chain = () => running.devnet.world.chains.algorand;
const holds = (id: number) => chain().ledger.holdings.of(address).has(id);
const newAsset = () =>
  createAsset(chain(), { name: 'Thing', unitName: 'THG', decimals: 2, total: 1000n });

beforeAll(async () => {
  const { MultiAccountWalletService: accounts } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { transport, deviceId } = services;
  await transport.waitForDevice(deviceId);
  await transport.connect(deviceId);
  await accounts.importLedgerAccount({ deviceId, derivationIndex: 0 });
  await accounts.addWatchAccount({ address: person('bob').address });
  const signer = { publicKey: '', signerDeviceId: 'signer', signerDeviceName: 'Old phone' };
  await accounts.addRemoteSignerAccount({ address: person('alice').address, ...signer });
  mintCoins(chain(), address, 5_000_000n);
});

async function optIn(id: number) {
  const { submitAsaOptIn } = await import('./asaOptIn');
  const stop = new AbortController();
  const stages: string[] = [];
  const callbacks: SigningCallbacks = {
    signal: stop.signal,
    onLedgerStage: ({ status }) => void stages.push(status),
    onLedgerPrompt: () => void stages.push('asking'),
  };
  return { outcome: submitAsaOptIn(id, address, algorand, undefined, callbacks), stop, stages };
}

test('an opt-in with a disconnected Ledger can be cancelled, and works once it is connected again', async () => {
  const id = newAsset();
  device().isOn = false;
  await services.transport.disconnect();
  const first = await optIn(id);
  while (first.stages.length === 0) await new Promise(setImmediate);
  first.stop.abort();
  await expect(first.outcome).rejects.toThrow('cancelled by user');
  expect(holds(id)).toBe(false);

  const second = await optIn(id);
  while (second.stages.length === 0) await new Promise(setImmediate);
  device().isOn = true;
  await waitForPrompt();
  device().decide(true);
  await expect(second.outcome).resolves.toMatchObject({ status: 'confirmed' });
  expect(second.stages.at(-1)).toBe('asking');
  expect(holds(id)).toBe(true);
});

test.each([
  ['alice', 'signs on an air-gapped signer'],
  ['bob', 'Watch accounts cannot sign'],
])('the check refuses the account of %s', async (name, refusal) => {
  const { validateAsaOptIn } = await import('./asaOptIn');
  const { validateAsaOptOut } = await import('./asaOptOut');
  const refused = { valid: false, error: expect.stringContaining(refusal) };
  const { address } = person(name);
  expect(await validateAsaOptIn(address, newAsset(), algorand)).toMatchObject(refused);
  expect(await validateAsaOptOut(address, 31566704, algorand)).toMatchObject(refused);
});
