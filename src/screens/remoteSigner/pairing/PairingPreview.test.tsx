import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Alert } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import * as labels from '@/services/accounts/record/distinctLabel';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { nameWithAddress } from '@/services/network/names/accountName';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useWalletStore } from '@/stores/walletStore';
import { PairingPreview } from './PairingPreview';

const [old, later] = ['alice', 'bob'].map((name) => ({
  address: person(name).address,
  publicKey: '00'.repeat(32),
  label: name,
})) as [PairingAccount, PairingAccount];
type PairingAccount = { address: string; publicKey: string; label: string };

const preview = (...accounts: PairingAccount[]) => previewOf('Old phone', ...accounts);
const previewOf = (name: string, ...accounts: PairingAccount[]) =>
  render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <PairingPreview
        pairing={RemoteSignerService.createPairingPayload('phone', name, accounts)}
        onScanAgain={jest.fn()}
        onDone={jest.fn()}
      />
    </SafeAreaInsetsContext>,
  );

let alert: jest.SpyInstance;
beforeEach(() => {
  for (const level of ['log', 'warn'] as const) jest.spyOn(console, level).mockReturnValue();
  alert = jest.spyOn(Alert, 'alert').mockReturnValue();
});
afterEach(() => jest.restoreAllMocks());

test('pairing again imports only new accounts, which cannot take the name of another one', async () => {
  const first = await preview(old);
  await fireEvent.press(screen.getByRole('button', { name: 'Import 1 Account' }));
  await act(async () => {
    while (alert.mock.calls.length === 0) await new Promise(setImmediate);
  });
  await first.unmount();

  await preview(old, { ...later, label: 'Alice™' });
  expect(screen.getByRole('checkbox', { name: /alice.*In this wallet/ })).toBeDisabled();
  await fireEvent.press(screen.getByRole('button', { name: 'Import 1 Account' }));
  await act(async () => {
    while (alert.mock.calls.length < 2) await new Promise(setImmediate);
  });
  expect(alert.mock.calls.map(([title]) => title)).toEqual(['Success', 'Success']);
  const addresses = [old.address, later.address];
  const { wallet } = useWalletStore.getState();
  expect(wallet!.accounts.map(({ address }) => address)).toEqual(addresses);
  expect(wallet!.accounts.map(({ label }) => label)).toEqual([
    'alice',
    `Alice™ (${later.address.slice(0, 4)})`,
  ]);
  expect(useRemoteSignerStore.getState().getSignerInfo('phone')).toMatchObject({ addresses });
});

test('pairing again updates the name of a renamed signer', async () => {
  await previewOf('Vault', old);
  await fireEvent.press(screen.getByRole('button', { name: 'Update Signer' }));
  await act(async () => {
    while (alert.mock.calls.length === 0) await new Promise(setImmediate);
  });
  expect(alert.mock.lastCall![1]).toBe('The signer is now called Vault.');
  expect(useRemoteSignerStore.getState().getSignerInfo('phone')).toHaveProperty(
    'deviceName',
    'Vault',
  );
});

test('the owner learns which keys are still on this phone, too', async () => {
  const [here, missing] = await Promise.all(
    ['dave', 'erin'].map(async (name) => {
      const { mnemonic } = person(name);
      return MultiAccountWalletService.importStandardAccount({ mnemonic, label: name });
    }),
  );
  await AccountSecureStorage.deleteAccount(missing!.id); // as after a move to a new phone
  await useWalletStore.getState().refresh();
  await preview(old, ...[here!, missing!].map(({ address }) => ({ ...later, address })));
  expect(
    await screen.findByText(
      `This phone has the key of ${nameWithAddress(here!)}, too. To remove it here, go back and tap "Transfer to Airgap Device".`,
    ),
  ).toBeOnTheScreen();

  // Only the signer has the other one
  expect(
    screen.getByRole('checkbox', { name: new RegExp(here!.address.slice(0, 6)) }),
  ).toBeDisabled();
  await fireEvent.press(screen.getByRole('button', { name: 'Import 1 Account' }));
  await act(async () => {
    while (alert.mock.calls.length === 0) await new Promise(setImmediate);
  });
  const { id, label } = missing!;
  expect(alert.mock.lastCall![0]).toBe('Success');
  expect(await MultiAccountWalletService.getAllAccounts()).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ id, label, type: 'remote_signer' }),
      expect.objectContaining({ id: here!.id, type: 'standard' }),
    ]),
  );
});

test('a tap on a box doesn’t compare all names again, which takes long with many accounts', async () => {
  await preview({ ...old, address: person('carol').address });
  const naming = jest.spyOn(labels, 'distinctLabel');
  await fireEvent.press(screen.getByRole('checkbox'));
  expect(screen.getByRole('checkbox')).not.toBeChecked();
  expect(naming).not.toHaveBeenCalled();
});
