import { lazyScreen } from './lazyScreen';
import type { Screens } from './ScreenStack';

/**
 * The screens of the root stack, with all stacks that they belong to. `navigate` opens a screen in the nearest of these
 * stacks.
 */
// prettier-ignore
export const rootScreens = {
  // Adding accounts
  Onboarding: [['root'], lazyScreen('OnboardingScreen', () => import('@/screens/onboarding/OnboardingScreen'))],
  CreateWallet: [['root'], lazyScreen('CreateWalletScreen', () => import('@/screens/onboarding/create/CreateWalletScreen'))],
  MnemonicImport: [['root', 'settings', 'signer'], lazyScreen('MnemonicImportScreen', () => import('@/screens/onboarding/phrase/MnemonicImportScreen'))],
  AddWatchAccount: [['root', 'settings'], lazyScreen('AddWatchAccountScreen', () => import('@/screens/onboarding/watch/AddWatchAccountScreen'))],
  LedgerAccountImport: [['rootSheet', 'signer'], lazyScreen('LedgerAccountImportScreen', () => import('@/screens/onboarding/ledger/LedgerAccountImportScreen'))],
  QRAccountImport: [['rootSheet', 'signer'], lazyScreen('QRAccountImportScreen', () => import('@/screens/onboarding/qrImport/QRAccountImportScreen'))],
  AccountImportPreview: [['root', 'signer'], lazyScreen('AccountImportPreviewScreen', () => import('@/screens/onboarding/qrImport/AccountImportPreviewScreen'))],
  SecuritySetup: [['root'], lazyScreen('SecuritySetupScreen', () => import('@/screens/security/setup/SecuritySetupScreen'))],

  // Signing
  UniversalTransactionSigning: [['root', 'home'], lazyScreen('UniversalTransactionSigningScreen', () => import('@/screens/signing/batch/UniversalTransactionSigningScreen'))],

  // Other apps and links
  QRScanner: [['rootSheet'], lazyScreen('QRScannerScreen', () => import('@/screens/links/scanner/QRScannerScreen'))],
  KeyregConfirm: [['rootSheet'], lazyScreen('KeyregConfirmScreen', () => import('@/screens/links/confirm/KeyregConfirmScreen'))],
  AppCallConfirm: [['rootSheet'], lazyScreen('AppCallConfirmScreen', () => import('@/screens/links/confirm/AppCallConfirmScreen'))],
  AppInfoModal: [['rootSheet'], lazyScreen('AppInfoModal', () => import('@/screens/links/appInfo/AppInfoModal'))],
  WalletConnectSessionProposal: [['root'], lazyScreen('SessionProposalScreen', () => import('@/screens/walletconnect/proposal/SessionProposalScreen'))],
  WalletConnectTransactionRequest: [['root'], lazyScreen('TransactionRequestScreen', () => import('@/screens/walletconnect/request/TransactionRequestScreen'))],
  WalletConnectSessions: [['root', 'settings'], lazyScreen('SessionsScreen', () => import('@/screens/walletconnect/sessions/SessionsScreen'))],
  WalletConnectPairing: [['root'], lazyScreen('WalletConnectPairingScreen', () => import('@/screens/walletconnect/WalletConnectPairingScreen'))],
  WalletConnectError: [['root'], lazyScreen('WalletConnectErrorScreen', () => import('@/screens/walletconnect/WalletConnectErrorScreen'))],

  // The air-gapped signer
  SignRequestScanner: [['rootSheet', 'signer'], lazyScreen('SignRequestScannerScreen', () => import('@/screens/signerMode/request/SignRequestScannerScreen'))],
  RemoteSignerTransactionReview: [['root', 'signer'], lazyScreen('TransactionReviewScreen', () => import('@/screens/signerMode/review/TransactionReviewScreen'))],
  SignatureDisplay: [['root', 'signer'], lazyScreen('SignatureDisplayScreen', () => import('@/screens/signerMode/request/SignatureDisplayScreen'))],
  SignRequestDisplay: [['rootSheet'], lazyScreen('SignRequestDisplayScreen', () => import('@/screens/remoteSigner/signRequest/SignRequestDisplayScreen'))],
  SignatureScanner: [['rootSheet'], lazyScreen('SignatureScannerScreen', () => import('@/screens/remoteSigner/signRequest/SignatureScannerScreen'))],

  // Settings
  RestoreWallet: [['rootSheet', 'settings'], lazyScreen('RestoreWalletScreen', () => import('@/screens/backup/restore/RestoreWalletScreen'))],
} satisfies Screens;
