import { lazyScreen } from './lazyScreen';

/** The air-gapped signer's screens. Some stand in several stacks, so that they open above their opener. */
export const signerScreen = {
  Home: lazyScreen('AirgapHomeScreen', () => import('../screens/signer/AirgapHomeScreen')),
  ExportAccounts: lazyScreen(
    'ExportAccountsScreen',
    () => import('../screens/signer/ExportAccountsScreen'),
  ),
  RequestScanner: lazyScreen(
    'SignRequestScannerScreen',
    () => import('../screens/signer/SignRequestScannerScreen'),
  ),
  Review: lazyScreen(
    'TransactionReviewScreen',
    () => import('../screens/signer/TransactionReviewScreen'),
  ),
  SignatureDisplay: lazyScreen(
    'SignatureDisplayScreen',
    () => import('../screens/signer/SignatureDisplayScreen'),
  ),
  Settings: lazyScreen(
    'RemoteSignerSettingsScreen',
    () => import('../screens/signer/RemoteSignerSettingsScreen'),
  ),
  ImportRemoteSigner: lazyScreen(
    'ImportRemoteSignerScreen',
    () => import('../screens/signer/ImportRemoteSignerScreen'),
  ),
};
