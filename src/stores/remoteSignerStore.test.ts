/*
 * Checks that the remote signer store keeps its state over restarts, copes with damaged or
 * unreadable storage, and accepts or refuses requests at exact limits. Before each test a full
 * state is written through the store's own actions and then read back, so the tests start from
 * stored data. A restart here resets only the memory, and what is in storage remains.
 */
import { untypedStorage } from '~/tests/support/untypedStorage';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { type PairedSigner, useRemoteSignerStore as store } from './remoteSignerStore';

const MINUTE = 60_000;
const now = 1_718_000_000_000;
/**
 * The tests remove and damage these entries directly, so the names must match those that the
 * store's storage code uses.
 */
const keys = {
  mode: '@zun_remote_signer_mode',
  config: '@zun_signer_config',
  signers: '@zun_paired_signers',
  processed: '@zun_processed_requests',
};

const signer = (deviceId: string): PairedSigner => ({
  deviceId,
  deviceName: 'Old phone',
  pairedAt: now,
  addresses: [`${deviceId} account`],
});

/** Resets the store and initializes it, as a restart of the app does. */
async function restart() {
  // The second argument replaces the state instead of merging, so nothing from before the restart
  // can hide a value that wasn't stored.
  store.setState(store.getInitialState(), true);
  await store.getState().initialize();
  return store.getState();
}

/** Waits for the writes that nobody awaits, as this one is made after them. */
const written = () => store.getState().updateSignerActivity('nobody');

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  await untypedStorage.multiRemove(Object.values(keys));
  await restart();
  await store.getState().initializeSignerConfig('My signer');
  await store.getState().setAppMode('signer');
  await store.getState().addPairedSigner(signer('first'));
  store.getState().markRequestProcessed('signed');
  // Marking a request returns no promise. Without this wait the restart could read storage before
  // the id is there.
  await written();
  await restart();
});
afterEach(() => jest.restoreAllMocks());

const storedState = {
  appMode: 'signer',
  signerConfig: { deviceName: 'My signer', requirePinPerTxn: false },
  pairedSigners: new Map([['first', signer('first')]]),
  processedRequestIds: new Set(['signed']),
};

test('the state survives a restart', async () => {
  expect(await restart()).toMatchObject(storedState);
  // The device id is made anew for each setup, so only its form can be compared.
  expect(store.getState().signerConfig!.deviceId).toMatch(/^zun-signer-[0-9a-z]+-[0-9a-z]{1,8}$/);
});

test.each([
  [keys.mode, { appMode: 'wallet' }],
  [keys.config, { signerConfig: null }],
  [keys.signers, { pairedSigners: new Map() }],
  [keys.processed, { processedRequestIds: new Set() }],
])('if %s is damaged, only its own value is lost', async (key, lost) => {
  // A JSON text that breaks off, so parsing it fails. The other entries stay intact and must still
  // load.
  await untypedStorage.setItem(key, '{"');
  expect(await restart()).toMatchObject({ ...storedState, ...lost, isInitialized: true });
});

test('values that could not be read at start are not overwritten', async () => {
  const getItem = untypedStorage.getItem;
  // From here reads reject, yet the restart must finish, with empty values in memory.
  const reading = jest.spyOn(untypedStorage, 'getItem').mockRejectedValue(new Error('busy'));
  expect((await restart()).isInitialized).toBe(true);
  // Adding reads the stored signers first and rejects if it can't. Saving from the empty memory
  // would have erased the first signer.
  await expect(store.getState().addPairedSigner(signer('second'))).rejects.toThrow('busy');
  expect(store.getState().pairedSigners.size).toBe(0);

  // Reading works again, but the store isn't restarted, so its memory still lacks the stored
  // entries.
  reading.mockImplementation(getItem);
  await store.getState().addPairedSigner(signer('second'));
  store.getState().markRequestProcessed('signed later');
  await written();
  const { pairedSigners, processedRequestIds } = await restart();
  // The first signer was missing from memory when the second was added, so its presence shows that
  // the change was applied to the stored list.
  expect([...pairedSigners.keys()]).toEqual(['first', 'second']);
  expect([...processedRequestIds]).toEqual(['signed', 'signed later']);
});

// Pairs of rows lie on both sides of a limit: an age of 300,000 ms passes and 300,001 fails, and
// 30,000 ms ahead passes while 30,001 fails. The row with a sentence as version expects the line
// break as a space and the text cut to nine characters plus an ellipsis.
test.each<[string, Partial<RemoteSignerRequest>, string | undefined]>([
  ['of another version', { v: 2 }, 'Unsupported protocol version: 2'],
  [
    'whose version is a sentence',
    { v: 'Go to\nevil.example' as never },
    'Unsupported protocol version: Go to evi…',
  ],
  ['of the maximum age', { ts: now - 5 * MINUTE }, undefined],
  ['older than that', { ts: now - 5 * MINUTE - 1 }, 'Request has expired (older than 5 minutes)'],
  ['as far in the future as allowed', { ts: now + 30_000 }, undefined],
  ['further in the future', { ts: now + 30_001 }, 'Request timestamp is in the future'],
  ['without a time', { ts: undefined }, 'Request has no valid time'],
  ['with a time that is a text', { ts: '1718000000000' as never }, 'Request has no valid time'],
  ['signed before', { id: 'signed' }, 'Request has already been processed'],
  ['without transactions', { txns: [] }, 'No transactions in request'],
])('a request %s', (_, changes, error) => {
  // Freezes the clock, since the limits are tested to the millisecond.
  jest.spyOn(Date, 'now').mockReturnValue(now);
  const txns = [{ i: 0, b: '', s: '' }];
  const request = {
    v: 1,
    t: 'req',
    id: 'new',
    ts: now,
    net: '',
    gh: '',
    txns,
    ...changes,
  } as const;
  // toEqual ignores undefined properties, so a valid result may leave out the error.
  expect(store.getState().validateRequest(request)).toEqual({ valid: !error, error });
});

test('a completed request updates the activity of the signer that has its key', async () => {
  await store.getState().addPairedSigner(signer('second'));
  // Matches the address that signer() gives the second device. The first device comes earlier in
  // the Map, so picking simply the first one would fail.
  const txns = [{ i: 0, b: '', s: 'second account' }];
  const request = { v: 1, t: 'req', id: 'r', ts: now, net: '', gh: '', txns } as const;
  const response = { v: 1, t: 'res', id: 'r', ts: now, ok: true } as const;
  const onComplete = jest.fn();
  store.getState().createPendingSignatureRequest(request, onComplete);
  // The second round finds the request gone, so the callback must have been called just once.
  for (let i = 0; i < 2; i++) store.getState().completePendingSignatureRequest('r', response);
  expect(onComplete.mock.calls).toEqual([[response]]);

  // Completing doesn't wait for the activity to be stored, so the restart has to.
  await written();
  const { getSignerInfo } = await restart();
  expect(getSignerInfo('second')!.lastActivity).toEqual(expect.any(Number));
  expect(getSignerInfo('first')!.lastActivity).toBeUndefined();
});
