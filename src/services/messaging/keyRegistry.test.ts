/*
 * Checks which messaging key a lookup returns for an address when the backend's rows are forged,
 * late or unreachable. Each test registers keys as payments on the devnet chain, disturbs the
 * backend or the network, and compares the result with the key derived for `bob`.
 */
import { fund, pay } from '~/devnet/actions';
import { type Person, person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import {
  base64,
  messagingKeys,
  registerMessagingKey,
  registrationNote,
} from '~/tests/support/referenceMessenger';

const { running, injectFault } = networkOnDevnet();
let registry: typeof import('./keyRegistry');
let bob: Person;
let count = 0;

const mallory = person('carol');
const falseKey = messagingKeys(mallory).publicKey;
const chain = () => running.devnet.world.chains.zun;
const backend = () => running.devnet.world.backend;
const keyOfBob = async () => (await registry.findMessagingKey(bob.address))?.messagingPublicKey;
const trueKey = () => base64(messagingKeys(bob).publicKey);

beforeEach(async () => {
  registry = await import('./keyRegistry');
  // A new address for each test, so a key remembered for an earlier one can't answer.
  bob = person(`bob ${count++}`);
  fund(chain(), bob.address, 10_000_000n);
});

const noting = (from: Person, to: Person) =>
  pay(chain(), from.address, to.address, 0n, { note: registrationNote(falseKey) }).id;

it.each<[string, (own: string) => string]>([
  ['the real registration', (own) => own],
  ['no transaction', () => 'A'.repeat(52)],
  ['a path', () => '../../health'],
  ['somebody else’s registration', () => noting(mallory, mallory)],
  ['a payment to the address', () => noting(mallory, bob)],
  ['a payment from the address to another', () => noting(bob, mallory)],
])('ignores a forged key in a row that refers to %s', async (_, transaction) => {
  // The real registration is made in every case, even if the forged row refers to another
  // transaction, so the true key can be found.
  const txid = transaction(registerMessagingKey(chain(), bob).id);
  const row = { address: bob.address, messaging_public_key: base64(falseKey), txid };
  // The high round makes the forged row look newest, so choosing by round alone would return the
  // false key.
  backend().rows.message_keys.push({ ...row, round: 999_999_999, timestamp: 1 });
  expect(await keyOfBob()).toBe(trueKey());
});

it('returns no key that could not be checked on the chain', async () => {
  registerMessagingKey(chain(), bob);
  await injectFault({ kind: 'status', status: 503, path: '*/v2/transactions*' });
  await expect(keyOfBob()).rejects.toThrow();
});

it('checks a registration on the chain only once', async () => {
  registerMessagingKey(chain(), bob);
  await keyOfBob();
  // Date.now() is read once, before the mock applies: the clock jumps five minutes ahead and then
  // stands still.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 300_000);
  await injectFault({ kind: 'status', status: 503, path: '*/v2/transactions*' });
  expect(await keyOfBob()).toBe(trueKey());
});

it('ignores a registered key of small order', async () => {
  registerMessagingKey(chain(), bob, new Uint8Array(32));
  expect(await keyOfBob()).toBeUndefined();
});

it('finds the newest registration through the indexer, even before many other transactions', async () => {
  registerMessagingKey(chain(), bob, falseKey);
  registerMessagingKey(chain(), bob);
  // Adds 100 newer transactions: 50 registration notes that others sent to the address, and 50
  // payments from it whose notes are plain numbers.
  for (let i = 0; i < 50; i++) {
    noting(mallory, bob);
    pay(chain(), bob.address, mallory.address, 1n, { note: String(i) });
  }
  await injectFault({ kind: 'dropped', path: '/backend/*' });
  expect(await keyOfBob()).toBe(trueKey());
});

it('does not cache that an address is not registered', async () => {
  backend().setDelayed(true);
  registerMessagingKey(chain(), bob);
  expect(await keyOfBob()).toBeUndefined();
  // The clock isn't moved, so a remembered "not registered" would still be returned here.
  backend().setDelayed(false);
  expect(await keyOfBob()).toBe(trueKey());
});

it('findMessagingKey rejects when the lookup fails, and returns undefined when there is no key', async () => {
  expect(await registry.findMessagingKey(bob.address)).toBeUndefined();
  // The same address is used again, so this also fails if the empty result above was remembered.
  await injectFault({ path: '*', kind: 'status', status: 400 });
  await expect(registry.findMessagingKey(bob.address)).rejects.toThrow();
});
