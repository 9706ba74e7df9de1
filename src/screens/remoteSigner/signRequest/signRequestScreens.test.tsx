import { NavigationContainer, createNavigationContainerRef } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import {
  bytesToBase64,
  makeAssetTransferTxnWithSuggestedParamsFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
} from 'algosdk';
import { Alert, Text } from 'react-native';

import { person } from '~/devnet/people';
import type { FrameReaderProps } from '@/components/qr/useFrameReader';
import { genesisHashes } from '@/services/network/genesisHashes';
import { NetworkService } from '@/services/network/NetworkService';
import type { AssetParameters } from '@/services/network/node/tokenParameters';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import type { RouteParamList } from '@/navigation/routes';
import { SignatureScannerScreen } from './SignatureScannerScreen';
import { SignRequestDisplayScreen } from './SignRequestDisplayScreen';

let scanner: FrameReaderProps;
jest.mock('@/components/qr/AnimatedQRScanner', () => ({
  AnimatedQRScanner: (props: FrameReaderProps) => {
    scanner = props;
    return null;
  },
}));

const Stack = createNativeStackNavigator<RouteParamList>();
const navigation = createNavigationContainerRef<RouteParamList>();
const alert = jest.spyOn(Alert, 'alert');
const onComplete = jest.fn();
const resumeScanning = jest.fn();
const [alice, bob] = [person('alice'), person('bob')];
const genesisHash = Buffer.from(genesisHashes['algorand-mainnet'], 'base64');
const payment = (amount: number) =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice.address,
    receiver: bob.address,
    amount,
    suggestedParams: { fee: 0, minFee: 1000, firstValid: 1, lastValid: 9, genesisHash },
  });
const requested = payment(2_500_000);
const signed = requested.signTxn(alice.secretKey);
let request: RemoteSignerRequest;

beforeEach(async () => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  for (const mock of [alert, onComplete, resumeScanning]) mock.mockReset();
  request = await RemoteSignerService.createSingleTxnRequest(requested, alice.address);
  await render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Main">{() => <Text>Opener</Text>}</Stack.Screen>
        <Stack.Screen name="SignRequestDisplay" component={SignRequestDisplayScreen} />
        <Stack.Screen name="SignatureScanner" component={SignatureScannerScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await act(async () => navigation.navigate('SignRequestDisplay', { request, onComplete }));
});

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const isPending = () => useRemoteSignerStore.getState().pendingSignatureRequests.has(request.id);
const route = () => navigation.getCurrentRoute()?.name;
const createResponse = (bytes: Uint8Array, id = request.id) =>
  RemoteSignerService.createSuccessResponse(id, [bytes]);

/** Closes the dialog that follows, and returns its title. */
async function scan(payload: object) {
  await press('Scan Response');
  await act(async () => scanner.onScan(JSON.stringify(payload), resumeScanning));
  const [title, , buttons] = alert.mock.lastCall!;
  await act(async () => buttons![0]!.onPress?.());
  return title;
}

test('the summary of a request uses the coin of the request’s network', async () => {
  expect(screen.queryByText('2.500000 ALGO')).toBeNull();
  await press('1 Transaction');
  expect(screen.getByText('2.500000 ALGO')).toBeOnTheScreen();
  expect(screen.queryByText(/ZUN/)).toBeNull();
});

test('an iPhone that inverts its colours leaves QR codes as they are, or many cameras could not read them', () => {
  const code = screen.getByRole('img', { name: 'Signing request' });
  expect(code).toHaveProp('accessibilityIgnoresInvertColors', true);
});

test('an asset’s amount is formatted with the asset’s decimals', async () => {
  jest.spyOn(NetworkService.prototype, 'getDecimals').mockResolvedValue(6);
  jest
    .spyOn(NetworkService.prototype, 'getAssetParameters')
    .mockResolvedValue(new Map([[77, { unitName: 'USDC', decimals: 6 } as AssetParameters]]));
  const transfer = makeAssetTransferTxnWithSuggestedParamsFromObject({
    sender: alice.address,
    receiver: bob.address,
    amount: 1_500_000,
    assetIndex: 77,
    suggestedParams: { fee: 0, minFee: 1000, firstValid: 1, lastValid: 9, genesisHash },
  });
  const assetRequest = await RemoteSignerService.createSingleTxnRequest(transfer, alice.address);
  await act(async () => navigation.setParams({ request: assetRequest }));
  await press('1 Transaction');
  expect(await screen.findByText('1.50 USDC #77')).toBeOnTheScreen();
});

test('the correct response is passed to `onComplete`, and both screens close', async () => {
  expect(await scan(createResponse(signed))).toBe('Transaction Signed');
  expect(onComplete.mock.calls.map(([[bytes]]) => bytesToBase64(bytes))).toEqual([
    bytesToBase64(signed),
  ]);
  expect([isPending(), route()]).toEqual([false, 'Main']);
});

test.each([
  ['the request itself', () => request, 'Invalid QR Code'],
  ['the response to another request', () => createResponse(signed, 'other'), 'Wrong Response'],
  [
    'another transaction',
    () => createResponse(payment(1).signTxn(alice.secretKey)),
    'Wrong Response',
  ],
  [
    'another key’s signature',
    () => createResponse(requested.signTxn(bob.secretKey)),
    'Invalid QR Code',
  ],
])('%s is rejected, and the scanner continues', async (_, payload, title) => {
  expect(await scan(payload())).toBe(title);
  expect(onComplete).not.toHaveBeenCalled();
  expect(resumeScanning).toHaveBeenCalled();
  expect([isPending(), route()]).toEqual([true, 'SignatureScanner']);
});

test('an error response leads back to the request', async () => {
  const refusal = RemoteSignerService.createErrorResponse(request.id, 'FAILED', 'No\n\nkey');
  expect(await scan(refusal)).toBe('Signing Failed');
  expect(alert.mock.lastCall![1]).toBe('The signer phone says: “No key”');
  expect([isPending(), route()]).toEqual([false, 'SignRequestDisplay']);
});
