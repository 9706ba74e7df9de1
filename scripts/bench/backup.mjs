// How long it takes to seal and to open a backup, against nothing but the key derivation that its format
// demands, and for how much of that time the screen with its progress stands still.
import 'fake-indexeddb/auto';
import '../lib/sources.mjs';
import { median, time } from '../lib/timing.mjs';

const { pbkdf2Sha256 } = await import('../../src/platform/crypto/kdf.web.ts');
const { decryptBackup, encryptBackup } =
  await import('../../src/services/backup/format/envelope.ts');

const ROUNDS = 60;
const PASSWORD = 'correct horse';

/** Entries of the size that accounts with a phrase and friends with a profile have. */
const payloadOf = (entries) =>
  JSON.stringify(Array.from({ length: entries }, (_, i) => ({ i, text: 'Grüße '.repeat(60) })));

const derive = () => pbkdf2Sha256(new Uint8Array(13), new Uint8Array(32), 100_000, 32);

/** The longest time for which the work let no timer run. */
async function longestPause(work) {
  let longest = 0;
  let last = performance.now();
  const tick = () => {
    longest = Math.max(longest, performance.now() - last);
    last = performance.now();
  };
  const ticking = setInterval(tick, 1);
  await work();
  clearInterval(ticking);
  tick();
  return longest;
}

const usual = payloadOf(10 + 50);
const largest = payloadOf(100 + 500);
const envelope = await encryptBackup(usual, PASSWORD);
const [sealing, opening, deriving, pauses] = [[], [], [], []];
for (let round = 0; round < ROUNDS; round++) {
  sealing.push(await time(() => encryptBackup(usual, PASSWORD)));
  opening.push(await time(() => decryptBackup(envelope, PASSWORD)));
  deriving.push(await time(derive));
  pauses.push(
    await longestPause(async () => decryptBackup(await encryptBackup(largest, PASSWORD), PASSWORD)),
  );
}

const FRAME = 1000 / 60;
const results = [
  [
    'sealing a backup of 10 accounts and 50 friends / its key derivation',
    median(sealing) / median(deriving),
    1.3,
  ],
  ['opening it / its key derivation', median(opening) / median(deriving), 1.3],
  [
    'longest pause of the progress, with 100 accounts and 500 friends / one frame',
    median(pauses) / FRAME,
    1,
  ],
];
for (const [name, ratio, goal] of results) {
  console.log(`${name}: ${ratio.toFixed(2)} (goal ${goal} or less)`);
}
process.exit(results.every(([, ratio, goal]) => ratio <= goal) ? 0 : 1);
