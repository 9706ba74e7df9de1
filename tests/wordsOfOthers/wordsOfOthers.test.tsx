import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { bytesToBase64, Transaction, TransactionType } from 'algosdk';
import type { ComponentType } from 'react';

import { alice, bob } from '~/devnet/seed/inhabitants';
import type { RouteParamList } from '@/navigation/routes';
import { TransactionDetailScreen } from '@/screens/history/TransactionDetailScreen';
import { AppInfoModal } from '@/screens/links/appInfo/AppInfoModal';
import { AppCallConfirmScreen } from '@/screens/links/confirm/AppCallConfirmScreen';
import { KeyregConfirmScreen } from '@/screens/links/confirm/KeyregConfirmScreen';
import { NFTDetailScreen } from '@/screens/nft/detail/NFTDetailScreen';
import { TransactionReviewScreen } from '@/screens/signerMode/review/TransactionReviewScreen';
import { UniversalTransactionSigningScreen } from '@/screens/signing/batch/UniversalTransactionSigningScreen';
import { TransactionConfirmationScreen } from '@/screens/signing/confirmation/TransactionConfirmationScreen';
import { SessionProposalScreen } from '@/screens/walletconnect/proposal/SessionProposalScreen';
import { TransactionRequestScreen } from '@/screens/walletconnect/request/TransactionRequestScreen';
import type { AppCallRouteParams } from '@/services/deeplink/types';
import type { AccountRecord } from '@/services/model/types';
import { genesisHashes } from '@/services/network/genesisHashes';
import { IlumoService } from '@/services/network/names/ilumo';
import * as applications from '@/services/network/node/applications';
import { NetworkService } from '@/services/network/NetworkService';
import { NFTService } from '@/services/nft/NFTService';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { TransactionService } from '@/services/transactions/TransactionService';
import { readProposal } from '@/services/walletconnect/v2/proposals';

/**
 * Whoever sends an NFT with the property "Account: Blocked" could ask for a fee to unlock it. So each piece of what
 * others have written is in quotation marks, even a single word.
 */

jest.mock('@/stores/auth/AuthProvider', () => ({ useAuth: () => ({ updateActivity() {} }) }));
jest.mock('@/components/signing/transaction/UnifiedTransactionAuthModal', () => ({
  UnifiedTransactionAuthModal: () => null,
}));

const WORD = 'Blocked';
const encoded = Buffer.from(WORD).toString('base64url');
const networkId = 'zun-mainnet';
const account = { address: alice, type: 'standard' } as AccountRecord;

const nft = NFTService.transformARC72Token({
  contractId: 7,
  tokenId: '1',
  owner: alice,
  metadataURI: WORD,
  metadata: JSON.stringify({ name: 'Owl', description: WORD, properties: { [WORD]: WORD } }),
});
const call: AppCallRouteParams = {
  senderAddress: alice,
  appId: 7,
  networkId,
  method: `${WORD}(${WORD})${WORD}`,
  note: WORD,
  args: [WORD, `${WORD}, as agreed`],
  boxes: [],
  foreignApps: [],
  foreignAssets: [],
  foreignAccounts: [],
};
const suggestedParams = {
  fee: 1000,
  flatFee: true,
  minFee: 1000,
  firstValid: 1,
  lastValid: 100,
  genesisID: WORD,
  genesisHash: Buffer.from(genesisHashes[networkId], 'base64'),
};
const newAsset = new Transaction({
  type: TransactionType.acfg,
  sender: alice,
  suggestedParams,
  assetConfigParams: { total: 1, decimals: 0, unitName: WORD, assetName: WORD, assetURL: WORD },
  note: Buffer.from(WORD),
});
const payment = {
  id: 'ID',
  from: bob,
  to: alice,
  amount: '5',
  fee: '1000',
  timestamp: 1,
  type: 'payment' as const,
  note: WORD,
};

type Page<Name extends keyof RouteParamList> = [
  name: Name,
  component: ComponentType,
  params: RouteParamList[Name] | (() => Promise<RouteParamList[Name]>),
  /** How many texts contain the word. */
  count: number,
];
const page = <Name extends keyof RouteParamList>(...entry: Page<Name>) => entry;

const pages = [
  page('NFTDetail', NFTDetailScreen, { nft }, 4),
  page(
    'AppInfoModal',
    AppInfoModal,
    {
      appId: 7,
      networkId,
      queryParams: { box: WORD, global: encoded, local: encoded, algorandaddress: alice },
    },
    6,
  ),
  page('AppCallConfirm', AppCallConfirmScreen, call, 7),
  page(
    'KeyregConfirm',
    KeyregConfirmScreen,
    { address: alice, networkId, isOnline: true, votekey: WORD, selkey: WORD, note: WORD },
    3,
  ),
  page(
    'WalletConnectSessionProposal',
    SessionProposalScreen,
    {
      proposal: readProposal(1, {
        proposer: { publicKey: '', metadata: { name: WORD, description: WORD, url: WORD } },
        optionalNamespaces: { algorand: { methods: [WORD] } },
      }),
    },
    4,
  ),
  page(
    'WalletConnectTransactionRequest',
    TransactionRequestScreen,
    {
      requestEvent: {
        id: 1,
        topic: '',
        params: { request: { method: WORD, params: [] }, chainId: 1 },
      },
      requestKey: '',
    },
    1,
  ),
  page(
    'UniversalTransactionSigning',
    UniversalTransactionSigningScreen,
    { transactions: [bytesToBase64(newAsset.toByte())], account },
    4,
  ),
  page(
    'RemoteSignerTransactionReview',
    TransactionReviewScreen,
    async () => ({
      request: await RemoteSignerService.createSigningRequest([newAsset], [], { dappName: WORD }),
    }),
    6,
  ),
  page(
    'TransactionDetail',
    TransactionDetailScreen,
    { transaction: payment, assetName: 'ZUN', assetId: 0, accountAddress: alice },
    1,
  ),
  page(
    'TransactionConfirmation',
    TransactionConfirmationScreen,
    {
      recipient: bob,
      amount: '5',
      assetSymbol: 'ZUN',
      assetType: 'zun',
      assetDecimals: 6,
      note: WORD,
      estimatedFee: 1000,
      fromAccount: account,
    },
    1,
  ),
];

const Stack = createNativeStackNavigator<RouteParamList>();

type Node = string | { type: string; children: Node[] | null } | null;
/** A text with all its parts is one entry. */
function textsIn(node: Node): string[] {
  if (node === null || typeof node === 'string') return [node ?? ''];
  const texts = node.children?.flatMap(textsIn) ?? [];
  return node.type === 'Text' ? [texts.join('')] : texts;
}
const withoutQuotations = (text: string) => text.replace(/“[^”]*”|"(\\.|[^"\\])*"/g, '');

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
  jest.spyOn(TransactionService, 'buildTransaction').mockRejectedValue(new Error('Offline'));
  jest
    .spyOn(NetworkService.prototype, 'getSuggestedParams')
    .mockResolvedValue({ ...suggestedParams });
  const globalState = new Map([[WORD, WORD]]);
  jest.spyOn(applications, 'readApplication').mockResolvedValue({ globalState });
  jest.spyOn(applications, 'readLocalState').mockResolvedValue(globalState);
  jest.spyOn(applications, 'readBox').mockResolvedValue(WORD);
});

test.each(pages)('%s shows them in quotation marks', async (name, component, params, count) => {
  const initial = typeof params === 'function' ? await params() : params;
  await render(
    <NavigationContainer initialState={{ routes: [{ name, params: initial as object }] }}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name={name} component={component as never} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  for (const button of screen.queryAllByRole('button', { name: 'Show Full Details' }))
    await fireEvent.press(button);
  const shown = () => textsIn(screen.toJSON() as Node).filter((text) => /blocked/i.test(text));
  await waitFor(() => expect(shown()).toHaveLength(count));
  expect(shown().filter((text) => /blocked/i.test(withoutQuotations(text)))).toEqual([]);
});
