import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render, screen, waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import { QRScanner } from '@/screens/links/scanner/QRScanner';
import { QRAccountImportScreen } from '@/screens/onboarding/qrImport/QRAccountImportScreen';
import { settings } from '@/services/preferences/settings';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { AnimatedQRService } from '@/utils/codecs/animatedQr';
import { InScreen } from '~/tests/support/InScreen';

const Stack = createNativeStackNavigator();

let scan: (text: string) => void;
jest.mock('@/components/qr/QRCamera', () => ({
  QRCamera: ({ onRead }: { onRead: typeof scan }) => {
    scan = onRead;
    return null;
  },
}));

const insets = { top: 4711, bottom: 0, left: 0, right: 0 };
const open = (scanner: React.ReactElement) =>
  render(
    <SafeAreaInsetsContext value={insets}>
      <InScreen>{scanner}</InScreen>
    </SafeAreaInsetsContext>,
  );

const scanners: [name: string, scanner: React.ReactElement][] = [
  ['codes', <QRScanner key="" onClose={() => {}} onSuccess={() => {}} />],
  ['accounts', <QRAccountImportScreen key="" />],
];

test.each(scanners)(
  "the scanner for %s doesn't use the window's insets, as iPhones show it as a sheet",
  async (_, scanner) => {
    await open(scanner);
    expect(screen.getByLabelText('Close scanner')).toBeOnTheScreen();
    expect(JSON.stringify(screen.toJSON())).not.toContain(String(insets.top));
  },
);

const { encodePayload, createPairingPayload, createSuccessResponse } = RemoteSignerService;
const account = { address: person('alice').address, publicKey: '00'.repeat(32) };
const response = encodePayload(createSuccessResponse('1', [new Uint8Array(1000)]));

test.each(scanners)(
  'the scanner for %s says which one reads the codes of a signer phone',
  async (_, scanner) => {
    const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
    const codes: [text: string, advice: RegExp][] = [
      [encodePayload(createPairingPayload('phone', 'Vault', [account])), /"Import from Signer"/],
      [encodePayload(createSuccessResponse('1', [])), /"Scan Signing Request".*"Scan Response"/],
      [AnimatedQRService.encode(response).frames[1]!, /"Scan Signing Request".*"Scan Response"/],
    ];
    for (const [code, advice] of codes) {
      alert.mockClear();
      await open(scanner);
      await act(async () => scan(code));
      await waitFor(() => expect(alert).toHaveBeenCalled());
      expect(alert.mock.lastCall![1]).toMatch(advice);
      await screen.unmount();
    }
  },
);

test.each([
  ['wallet', /"Import from Signer".*"Continue without account"/s],
  // It has no scanner for this code, which contains no keys
  ['signer', /import the recovery phrase of each account.* shows it in its settings\.$/],
] as const)(
  'before a %s has an account, it says what to do with a pairing code',
  async (mode, advice) => {
    await settings.appMode.save(mode);
    const alert = jest.spyOn(Alert, 'alert').mockReset();
    await render(
      <SafeAreaInsetsContext value={insets}>
        <NavigationContainer
          initialState={{ index: 1, routes: [{ name: 'Onboarding' }, { name: 'QRAccountImport' }] }}
        >
          <Stack.Navigator>
            <Stack.Screen name="Onboarding">{() => null}</Stack.Screen>
            <Stack.Screen name="QRAccountImport" component={QRAccountImportScreen} />
          </Stack.Navigator>
        </NavigationContainer>
      </SafeAreaInsetsContext>,
    );
    await act(async () => scan(encodePayload(createPairingPayload('phone', 'Vault', [account]))));
    await waitFor(() => expect(alert).toHaveBeenCalled());
    expect(alert.mock.lastCall![1]).toMatch(advice);
  },
);
