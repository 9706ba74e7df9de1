import { act, render, screen } from '@testing-library/react-native';
import { Alert } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import { InScreen } from '~/tests/support/InScreen';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { ImportRemoteSignerScreen } from './ImportRemoteSignerScreen';

let scan: (text: string) => void;
jest.mock('@/components/qr/QRCamera', () => ({
  QRCamera: ({ onRead }: { onRead: typeof scan }) => {
    scan = onRead;
    return null;
  },
}));

test('an animated code is rejected once and not for each frame, and the correct code is accepted meanwhile', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  await render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <InScreen>
        <ImportRemoteSignerScreen />
      </InScreen>
    </SafeAreaInsetsContext>,
  );
  const closeDialog = () => act(async () => alert.mock.lastCall![2]![0]!.onPress!());
  const frames = ['ur:bytes/1-3/a', 'ur:bytes/2-3/b', 'ur:bytes/3-3/c'];
  await act(async () => frames.forEach((frame) => scan(frame)));
  await closeDialog();
  expect(alert).toHaveBeenCalledTimes(1);

  await act(async () => scan(frames[1]!));
  expect(alert).toHaveBeenCalledTimes(2);
  const { address } = person('alice');
  const account = { address, publicKey: '00'.repeat(32), label: 'Savings' };
  const pairing = RemoteSignerService.createPairingPayload('phone', 'Vault', [account]);
  await act(async () => scan(JSON.stringify(pairing)));
  expect(screen.getByText('Vault')).toBeOnTheScreen();
});
