import type { ComponentType } from 'react';

import type { ScreenParamList } from '@/navigation/routes';
import { lazyScreen } from './lazyScreen';

export type StackName = 'root' | 'home' | 'friends' | 'nfts' | 'settings' | 'signer';
/** 'rootSheet' is in the root stack, and slides up from the bottom. */
type Place = StackName | 'rootSheet';

/** Every screen, with the stacks that have it. One that stands in several opens above its opener. */
// prettier-ignore
export const screens: Record<Exclude<keyof ScreenParamList, 'Main'>, [Place[], ComponentType]> = {
  // Ways to an account
  Onboarding: [['root'], lazyScreen('OnboardingScreen', () => import('@/screens/onboarding/OnboardingScreen'))],
  CreateWallet: [['root'], lazyScreen('CreateWalletScreen', () => import('@/screens/onboarding/create/CreateWalletScreen'))],
  CreateAccount: [['settings', 'signer'], lazyScreen('CreateAccountScreen', () => import('@/screens/onboarding/create/CreateAccountScreen'))],
  MnemonicImport: [['root', 'settings', 'signer'], lazyScreen('MnemonicImportScreen', () => import('@/screens/onboarding/phrase/MnemonicImportScreen'))],
  AddWatchAccount: [['root', 'settings'], lazyScreen('AddWatchAccountScreen', () => import('@/screens/onboarding/watch/AddWatchAccountScreen'))],
  LedgerAccountImport: [['rootSheet', 'signer'], lazyScreen('LedgerAccountImportScreen', () => import('@/screens/onboarding/ledger/LedgerAccountImportScreen'))],
  QRAccountImport: [['rootSheet', 'signer'], lazyScreen('QRAccountImportScreen', () => import('@/screens/onboarding/codes/QRAccountImportScreen'))],
  AccountImportPreview: [['root', 'signer'], lazyScreen('AccountImportPreviewScreen', () => import('@/screens/onboarding/codes/AccountImportPreviewScreen'))],
  SecuritySetup: [['root'], lazyScreen('SecuritySetupScreen', () => import('@/screens/security/setup/SecuritySetupScreen'))],

  // What an account owns
  HomeMain: [['home'], lazyScreen('HomeScreen', () => import('@/screens/home/HomeScreen'))],
  MultiNetworkAsset: [['home'], lazyScreen('MultiNetworkAssetScreen', () => import('@/screens/assets/family/MultiNetworkAssetScreen'))],
  AssetDetail: [['home'], lazyScreen('AssetDetailScreen', () => import('@/screens/assets/detail/AssetDetailScreen'))],
  TransactionHistory: [['home'], lazyScreen('TransactionHistoryScreen', () => import('@/screens/history/TransactionHistoryScreen'))],
  TransactionDetail: [['home'], lazyScreen('TransactionDetailScreen', () => import('@/screens/history/TransactionDetailScreen'))],
  AccountInfo: [['home'], lazyScreen('AccountInfoScreen', () => import('@/screens/accountInfo/AccountInfoScreen'))],
  NFTMain: [['nfts'], lazyScreen('NFTScreen', () => import('@/screens/nft/NFTScreen'))],
  NFTDetail: [['nfts'], lazyScreen('NFTDetailScreen', () => import('@/screens/nft/detail/NFTDetailScreen'))],
  CollectionDetail: [['nfts'], lazyScreen('CollectionDetailScreen', () => import('@/screens/nft/CollectionDetailScreen'))],

  // Moving it
  Send: [['home', 'nfts'], lazyScreen('SendScreen', () => import('@/screens/send/SendScreen'))],
  Receive: [['home'], lazyScreen('ReceiveScreen', () => import('@/screens/receive/ReceiveScreen'))],
  Swap: [['home'], lazyScreen('SwapScreen', () => import('@/screens/swap/SwapScreen'))],
  ClaimableTokens: [['home'], lazyScreen('ClaimableTokensScreen', () => import('@/screens/claims/list/ClaimableTokensScreen'))],
  ClaimToken: [['home'], lazyScreen('ClaimTokenScreen', () => import('@/screens/claims/claim/ClaimTokenScreen'))],
  ClaimAllConfirmation: [['home'], lazyScreen('ClaimAllConfirmationScreen', () => import('@/screens/claims/claim/ClaimAllConfirmationScreen'))],
  TransactionConfirmation: [['home', 'nfts'], lazyScreen('TransactionConfirmationScreen', () => import('@/screens/signing/confirmation/TransactionConfirmationScreen'))],
  TransactionResult: [['home', 'nfts'], lazyScreen('TransactionResultScreen', () => import('@/screens/signing/result/TransactionResultScreen'))],
  UniversalTransactionSigning: [['root', 'home'], lazyScreen('UniversalTransactionSigningScreen', () => import('@/screens/signing/batch/UniversalTransactionSigningScreen'))],

  // Other apps and links
  QRScanner: [['rootSheet'], lazyScreen('QRScannerScreen', () => import('@/screens/links/scanner/QRScannerScreen'))],
  KeyregConfirm: [['rootSheet'], lazyScreen('KeyregConfirmScreen', () => import('@/screens/links/confirm/KeyregConfirmScreen'))],
  AppCallConfirm: [['rootSheet'], lazyScreen('AppCallConfirmScreen', () => import('@/screens/links/confirm/AppCallConfirmScreen'))],
  AppInfoModal: [['rootSheet'], lazyScreen('AppInfoModal', () => import('@/screens/links/appInfo/AppInfoModal'))],
  WebView: [['home', 'settings'], lazyScreen('WebViewScreen', () => import('@/screens/web/WebViewScreen'))],
  WalletConnectSessionProposal: [['root'], lazyScreen('SessionProposalScreen', () => import('@/screens/walletconnect/proposal/SessionProposalScreen'))],
  WalletConnectTransactionRequest: [['root'], lazyScreen('TransactionRequestScreen', () => import('@/screens/walletconnect/request/TransactionRequestScreen'))],
  WalletConnectSessions: [['root', 'settings'], lazyScreen('SessionsScreen', () => import('@/screens/walletconnect/sessions/SessionsScreen'))],
  WalletConnectPairing: [['root'], lazyScreen('WalletConnectPairingScreen', () => import('@/screens/walletconnect/WalletConnectPairingScreen'))],
  WalletConnectError: [['root'], lazyScreen('WalletConnectErrorScreen', () => import('@/screens/walletconnect/WalletConnectErrorScreen'))],

  // Friends and messages
  FriendsList: [['friends'], lazyScreen('FriendsScreen', () => import('@/screens/friends/FriendsScreen'))],
  AddFriend: [['friends'], lazyScreen('AddFriendScreen', () => import('@/screens/friends/search/AddFriendScreen'))],
  AccountSearch: [['home'], lazyScreen('AccountSearchScreen', () => import('@/screens/friends/search/AccountSearchScreen'))],
  FriendProfile: [['friends'], lazyScreen('FriendProfileScreen', () => import('@/screens/friends/profile/FriendProfileScreen'))],
  MyProfile: [['friends'], lazyScreen('MyProfileScreen', () => import('@/screens/friends/profile/MyProfileScreen'))],
  MessagesInbox: [['friends'], lazyScreen('MessagesInboxScreen', () => import('@/screens/messages/inbox/MessagesInboxScreen'))],
  NewMessage: [['friends'], lazyScreen('NewMessageScreen', () => import('@/screens/messages/newMessage/NewMessageScreen'))],
  Chat: [['friends'], lazyScreen('ChatScreen', () => import('@/screens/messages/chat/ChatScreen'))],

  // The air-gapped signer
  AirgapHome: [['signer'], lazyScreen('AirgapHomeScreen', () => import('@/screens/signer/home/AirgapHomeScreen'))],
  SignRequestScanner: [['rootSheet', 'signer'], lazyScreen('SignRequestScannerScreen', () => import('@/screens/signer/request/SignRequestScannerScreen'))],
  RemoteSignerTransactionReview: [['root', 'signer'], lazyScreen('TransactionReviewScreen', () => import('@/screens/signer/review/TransactionReviewScreen'))],
  SignatureDisplay: [['root', 'signer'], lazyScreen('SignatureDisplayScreen', () => import('@/screens/signer/request/SignatureDisplayScreen'))],
  SignRequestDisplay: [['rootSheet'], lazyScreen('SignRequestDisplayScreen', () => import('@/screens/signer/answer/SignRequestDisplayScreen'))],
  SignatureScanner: [['rootSheet'], lazyScreen('SignatureScannerScreen', () => import('@/screens/signer/answer/SignatureScannerScreen'))],
  ImportFromOnlineWallet: [['signer'], lazyScreen('ImportFromOnlineWalletScreen', () => import('@/screens/signer/transfer/ImportFromOnlineWalletScreen'))],
  RekeyAccount: [['settings'], lazyScreen('RekeyAccountScreen', () => import('@/screens/signer/rekey/RekeyAccountScreen'))],
  RemoteSignerSettings: [['settings'], lazyScreen('RemoteSignerSettingsScreen', () => import('@/screens/signer/settings/RemoteSignerSettingsScreen'))],
  ExportAccounts: [['settings', 'signer'], lazyScreen('ExportAccountsScreen', () => import('@/screens/signer/pairing/ExportAccountsScreen'))],
  ImportRemoteSigner: [['settings'], lazyScreen('ImportRemoteSignerScreen', () => import('@/screens/signer/pairing/ImportRemoteSignerScreen'))],

  // Settings
  SettingsMain: [['settings'], lazyScreen('SettingsScreen', () => import('@/screens/settings/SettingsScreen'))],
  SecuritySettings: [['settings'], lazyScreen('SecuritySettingsScreen', () => import('@/screens/security/SecuritySettingsScreen'))],
  ChangePin: [['settings'], lazyScreen('ChangePinScreen', () => import('@/screens/security/changePin/ChangePinScreen'))],
  ShowRecoveryPhrase: [['settings'], lazyScreen('ShowRecoveryPhraseScreen', () => import('@/screens/settings/account/ShowRecoveryPhraseScreen'))],
  NotificationSettings: [['settings'], lazyScreen('NotificationSettingsScreen', () => import('@/screens/settings/notifications/NotificationSettingsScreen'))],
  ExperimentalFeatures: [['settings'], lazyScreen('ExperimentalFeaturesScreen', () => import('@/screens/settings/ExperimentalFeaturesScreen'))],
  BackupWallet: [['settings'], lazyScreen('BackupWalletScreen', () => import('@/screens/backup/create/BackupWalletScreen'))],
  RestoreWallet: [['rootSheet', 'settings'], lazyScreen('RestoreWalletScreen', () => import('@/screens/backup/restore/RestoreWalletScreen'))],
  AboutScreen: [['settings'], lazyScreen('AboutScreen', () => import('@/screens/settings/AboutScreen'))],
};
