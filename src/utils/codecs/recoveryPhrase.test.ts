import { mnemonicFromSeed, seedFromMnemonic } from 'algosdk';

import { phraseToSeed, seedToPhrase } from './recoveryPhrase';

const seeds = [
  new Uint8Array(32),
  new Uint8Array(32).fill(255),
  Uint8Array.from({ length: 32 }, (_, i) => i * 7 + 1),
  ...Array.from({ length: 20 }, () => crypto.getRandomValues(new Uint8Array(32))),
];

test('phrases are the same as in other Algorand wallets', () => {
  for (const seed of seeds) {
    const phrase = seedToPhrase(seed);
    expect(phrase).toBe(mnemonicFromSeed(seed));
    expect(phraseToSeed(phrase)).toEqual(seedFromMnemonic(phrase));
    expect(phraseToSeed(phrase)).toEqual(seed);
  }
});

const words = seedToPhrase(seeds[2]!).split(' ');

test.each([
  ['24 words', words.slice(1)],
  ['26 words', [...words.slice(0, 24), 'abandon', words[24]]],
  ['an unknown word', ['zebrafish', ...words.slice(1)]],
  ['two words in the wrong order', [words[1], words[0], ...words.slice(2)]],
  ['another checksum', [...words.slice(0, 24), words[24] === 'abandon' ? 'ability' : 'abandon']],
  ['bits beyond the seed', [...words.slice(0, 23), 'zoo', words[24]]],
])('a phrase with %s is refused without repeating its words', (_, phrase) => {
  let message = '';
  try {
    phraseToSeed(phrase.join(' '));
  } catch (error) {
    message = (error as Error).message;
  }
  expect(message).not.toBe('');
  expect(message).not.toContain('zebrafish');
});
