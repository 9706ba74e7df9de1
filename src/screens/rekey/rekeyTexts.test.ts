import { NetworkId } from '@/services/network/networks';
import { confirmationTexts, type RekeyMethod, textsOf } from './rekeyTexts';

test.each<[RekeyMethod, string]>([
  ['standard', 'the key of that account'],
  ['ledger', 'its key'],
  ['airgap', 'its key'],
  ['reverse', 'the account’s own key'],
])(
  'the confirmation of a rekey (%s) says that %s controls the account from then on',
  (method, key) => {
    const texts = textsOf(method, false);
    const { message } = confirmationTexts(method, texts, NetworkId.ZUN_MAINNET, 'A', 'B');
    expect(message).toContain(`Whoever has ${key} can then spend everything in this account`);
  },
);
