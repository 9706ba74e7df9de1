// The time to unlock the app and to decrypt an account's key, relative to the key derivations alone.
import 'fake-indexeddb/auto';
import '../lib/sources.mjs';
import { median, report, rounds, time } from '../lib/benchmarks.mjs';

const { secureStorage } = await import('../../src/platform/adapters.ts');
const { pbkdf2Sha256 } = await import('../../src/platform/crypto/kdf.web.ts');
const { AccountSecureStorage } =
  await import('../../src/services/keyStore/AccountSecureStorage.ts');

const ROUNDS = rounds(200);
const PIN = '135791';
const PIN_ITERATIONS = 8_000;
const KEY_ITERATIONS = 10_000;

const account = {
  id: 'a',
  address: 'A'.repeat(58),
  publicKey: '00'.repeat(32),
  type: 'standard',
  color: '#4ECDC4',
  isHidden: false,
  createdAt: new Date().toISOString(),
  lastUsed: new Date().toISOString(),
  mnemonic: '',
  hasBackup: true,
};

/** The browser's secure store is replaced, as it says nothing about the speed of a phone's keystore. */
function keepSecretsInMemory() {
  const secrets = new Map();
  secureStorage.getItem = async (key) => secrets.get(key) ?? null;
  secureStorage.setItem = async (key, value) => void secrets.set(key, value);
}

async function keys() {
  keepSecretsInMemory();
  await AccountSecureStorage.storePin(PIN);
  await AccountSecureStorage.storeAccount(account, new Uint8Array(64).fill(7));

  const unlocking = [];
  const derivingPin = [];
  const decrypting = [];
  const derivingBoth = [];
  for (let round = 0; round < ROUNDS; round++) {
    unlocking.push(await time(() => AccountSecureStorage.verifyPin(PIN)));
    derivingPin.push(await time(() => derive(PIN_ITERATIONS)));
    AccountSecureStorage.clearPrivateKeyCache();
    decrypting.push(await time(() => AccountSecureStorage.getPrivateKey(account.id, PIN)));
    derivingBoth.push(
      await time(async () => {
        await derive(PIN_ITERATIONS);
        await derive(KEY_ITERATIONS);
      }),
    );
  }
  return [
    {
      name: 'unlocking with the PIN / its key derivation',
      value: median(unlocking) / median(derivingPin),
      goal: 1.3,
    },
    {
      name: 'decrypting a key with the PIN / its key derivations',
      value: median(decrypting) / median(derivingBoth),
      goal: 1.3,
    },
  ];
}

const derive = (iterations) => pbkdf2Sha256(new Uint8Array(6), new Uint8Array(32), iterations, 32);

report(await keys());
