/*
 * Checks that a secret which lands in a search field stays on the device. Each form of it goes
 * through the name search, the address lookup and the asset search, and fetch must not have been
 * called by any of them.
 */
import { bytesToHex } from '@noble/hashes/utils.js';

import { person } from '~/devnet/people';
import { resolveAddressOrName } from './names/addressDisplay';
import { IlumoService } from './names/ilumo';
import { NetworkService } from './NetworkService';

const { mnemonic, secretKey } = person('alice');
const words = mnemonic.split(' ');

test.each([
  ['recovery phrase', mnemonic],
  ['numbered recovery phrase', words.map((word, i) => `${i + 1}. ${word}`).join('\n')],
  ['half of a recovery phrase', words.slice(0, 12).join(' ')],
  ['private key', bytesToHex(secretKey)],
  ['seed', `0x${bytesToHex(secretKey.slice(0, 32))}`],
])('a %s that is pasted into a search is not sent to any server', async (_, secret) => {
  jest.spyOn(console, 'error').mockReturnValue();
  // The catch handlers below swallow this rejection, so a request shows up only in the last
  // expectation.
  const fetch = jest
    .spyOn(globalThis, 'fetch')
    .mockRejectedValue(new Error('No request is expected'));
  expect(
    await IlumoService.getInstance()
      .findNames(secret)
      .catch(() => []),
  ).toEqual([]);
  // Null means that the secret is taken for neither an address nor a name.
  expect(await resolveAddressOrName(secret)).toBeNull();
  await NetworkService.getInstance()
    .searchAssets(secret)
    .catch(() => undefined);
  expect(fetch).not.toHaveBeenCalled();
});
