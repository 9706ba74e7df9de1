// The time to decrypt and check 100 messages in chunks, relative to the key agreements and decryptions alone.
import 'fake-indexeddb/auto';
import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { x25519 } from '@noble/curves/ed25519.js';
import '../lib/sources.mjs';
import { fastest, median, report, rounds, time } from '../lib/benchmarks.mjs';

const { person } = await import('../../devnet/people.ts');
const { hash32, messagingKeys, encryptNote } =
  await import('../../tests/support/referenceMessenger.ts');
const { clearDecryptedNotes, decryptNotes } =
  await import('../../src/services/messaging/reading/decryptNotes.ts');

const NOTES = 100;
const ROUNDS = rounds(30);

const [alice, bob] = [person('alice'), person('bob')];
const pair = { ...messagingKeys(bob), accountAddress: bob.address, derivedAt: Date.now() };
const rows = Array.from({ length: NOTES }, (_, place) => ({
  id: String(place),
  sender: alice.address,
  receiver: bob.address,
  note: encryptNote(alice, pair.publicKey, `Message ${place}, about as long as people write them.`),
  round: place + 1,
}));

const decoded = rows.map(({ note }) => {
  const payload = JSON.parse(Buffer.from(note.slice('zun-msg:v2:'.length), 'base64'));
  const [epk, n, c] = ['epk', 'n', 'c'].map((name) => Buffer.from(payload[name], 'base64'));
  const shared = x25519.getSharedSecret(pair.secretKey, epk);
  return { epk, n, c, key: hash32('zun-msg-shared', shared, epk, pair.publicKey) };
});

async function app() {
  clearDecryptedNotes();
  const { length } = await decryptNotes(rows, pair);
  if (length !== NOTES) throw new Error(`Only ${length} notes were opened`);
}

function baseline() {
  for (const { epk, n, c, key } of decoded) {
    x25519.getSharedSecret(pair.secretKey, epk);
    xsalsa20poly1305(key, n).decrypt(c);
  }
}

await app(); // warm-up
const [opening, baselineTimes] = [[], []];
for (let round = 0; round < ROUNDS; round++) {
  opening.push(await time(app));
  baselineTimes.push(await time(baseline));
}
const medians = (median(opening) / median(baselineTimes)).toFixed(2);
report([
  {
    name: `opening ${NOTES} notes / the key agreements and decryptions, between the fastest runs (${medians} between the medians)`,
    value: fastest(opening) / fastest(baselineTimes),
    goal: 1.3,
  },
]);
