import type { AccountRecord } from '@/services/model/types';
import type { Control } from '@/services/secure/signers';
import { getAccountTypeLabel } from './accountTypeLabel';

const account = (fields: Partial<AccountRecord>) => fields as AccountRecord;
const rekeyedTo = (authAddress: string, canSign: boolean) =>
  account({ type: 'rekeyed', authAddress, canSign });

const accounts = [
  account({ type: 'ledger', address: 'L' }),
  account({ type: 'remote_signer', address: 'R' }),
  account({ type: 'standard', address: 'S' }),
];

const on = (zun: Control, algorand: Control) => ({
  'zun-mainnet': zun,
  'algorand-mainnet': algorand,
});

test.each([
  [account({ type: 'standard' }), on('signs', 'lost'), 'No Key on Algorand'],
  [rekeyedTo('S', true), on('signs', 'lost'), 'No Key on Algorand'],
  [rekeyedTo('L', true), on('signs', 'lost'), 'No Key on Algorand'],
  [rekeyedTo('S', true), on('signs', 'unused'), 'Rekeyed'],
  [rekeyedTo('L', true), on('signs', 'unused'), 'Ledger'],
  [rekeyedTo('somebody', false), on('lost', 'lost'), 'Rekeyed (No Key)'],
  [account({ type: 'watch' }), on('lost', 'lost'), 'Watch Only'],
  [account({ type: 'watch' }), on('lost', 'signs'), 'Watch Only on Zun'],
  [account({ type: 'watch' }), on('unused', 'signs'), 'Watch Only on Zun'],
])('%j with %j is "%s"', (shown, control, label) => {
  expect(getAccountTypeLabel(shown, accounts, control)).toBe(label);
});

test.each([
  [account({ type: 'standard' }), ''],
  [account({ type: 'watch' }), 'Watch Only'],
  [account({ type: 'ledger' }), 'Ledger'],
  [account({ type: 'remote_signer' }), 'Airgap'],
  [rekeyedTo('L', false), 'Ledger'],
  [rekeyedTo('R', true), 'Airgap'],
  [rekeyedTo('S', true), 'Rekeyed'],
  [rekeyedTo('somebody', false), 'Rekeyed (No Key)'],
])('%j is "%s"', (shown, label) => {
  expect(getAccountTypeLabel(shown, accounts, {})).toBe(label);
});
