import { standardAccount } from '~/tests/support/storedAccounts';
import { rekeyedAccount, withOwnKind } from '@/services/model/ownAccount';
import { pairedDevices } from './pairedDevices';

const onSigner = (name: string, signerDeviceId: string, signerDeviceName?: string) =>
  withOwnKind(standardAccount(name), {
    type: 'remote_signer',
    signerDeviceId,
    signerDeviceName,
    pairedAt: '',
  });

test('lists each paired phone once, with the accounts whose keys it has now', () => {
  const rekey = { authAddress: 'OTHER', canSign: true };
  const accounts = [
    standardAccount('a'),
    onSigner('b', 'old', 'Old phone'),
    rekeyedAccount(onSigner('c', 'old', 'Old phone'), rekey),
    onSigner('d', 'airgap-1'), // each transfer of a key creates a device id of its own
    onSigner('e', 'unnamed'),
  ];
  const signer = { pairedAt: 1, addresses: ['x'] };
  const signers = [
    { ...signer, deviceId: 'old', deviceName: 'Renamed' },
    { ...signer, deviceId: 'gone', deviceName: 'Sold phone' },
    { ...signer, deviceId: 'unnamed' },
  ];
  expect(pairedDevices(accounts, signers)).toEqual([
    { name: 'Renamed', accountCount: 2 },
    { name: 'Unknown Device', accountCount: 1 },
  ]);
});
