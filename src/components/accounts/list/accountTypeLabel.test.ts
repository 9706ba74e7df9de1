import type { AccountRecord } from '@/services/model/types';
import { getAccountTypeLabel } from './accountTypeLabel';

const account = (fields: Partial<AccountRecord>) => fields as AccountRecord;
const rekeyedTo = (authAddress: string, canSign: boolean) =>
  account({ type: 'rekeyed', authAddress, canSign });

const accounts = [
  account({ type: 'ledger', address: 'L' }),
  account({ type: 'remote_signer', address: 'R' }),
  account({ type: 'standard', address: 'S' }),
];

test('an account that another key controls on one network names that network', () => {
  const labelOf = (shown: AccountRecord) =>
    getAccountTypeLabel(shown, accounts, ['algorand-mainnet']);
  expect(labelOf(account({ type: 'standard' }))).toBe('No Key on Algorand');
  expect(labelOf(rekeyedTo('S', true))).toBe('No Key on Algorand');
  expect(labelOf(rekeyedTo('somebody', false))).toBe('Rekeyed (No Key)');
  expect(labelOf(account({ type: 'watch' }))).toBe('Watch Only');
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
  expect(getAccountTypeLabel(shown, accounts, [])).toBe(label);
});
