// The time to encrypt and decrypt a backup, relative to the key derivation alone, and the longest time for which this
// blocks the progress screen.
import 'fake-indexeddb/auto';
import '../lib/sources.mjs';
import { median, report, rounds, time } from '../lib/benchmarks.mjs';

const { pbkdf2Sha256 } = await import('../../src/platform/crypto/kdf.web.ts');
const { decryptBackup, encryptBackup } =
  await import('../../src/services/backup/format/envelope.ts');

const ROUNDS = rounds(60);
const PASSWORD = 'correct horse';

/** The entries are as large as accounts with a phrase and friends with a profile. */
const payloadOf = (entries) =>
  JSON.stringify(Array.from({ length: entries }, (_, i) => ({ i, text: 'Grüße '.repeat(60) })));

const derive = () => pbkdf2Sha256(new Uint8Array(13), new Uint8Array(32), 100_000, 32);

/** The longest time for which the work blocked the event loop. */
async function longestBlock(work) {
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
const [encrypting, decrypting, deriving, blocks] = [[], [], [], []];
for (let round = 0; round < ROUNDS; round++) {
  encrypting.push(await time(() => encryptBackup(usual, PASSWORD)));
  decrypting.push(await time(() => decryptBackup(envelope, PASSWORD)));
  deriving.push(await time(derive));
  blocks.push(
    await longestBlock(async () => decryptBackup(await encryptBackup(largest, PASSWORD), PASSWORD)),
  );
}

const FRAME = 1000 / 60;
report([
  {
    name: 'encrypting a backup of 10 accounts and 50 friends / its key derivation',
    value: median(encrypting) / median(deriving),
    goal: 1.3,
  },
  {
    name: 'decrypting it / its key derivation',
    value: median(decrypting) / median(deriving),
    goal: 1.3,
  },
  {
    name: 'longest time for which the screen is blocked, with 100 accounts and 500 friends / one frame',
    value: median(blocks) / FRAME,
    goal: 1,
  },
]);
