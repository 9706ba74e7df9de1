import { lazyScreen } from '@/app/lazyScreen';
import type { rootScreens } from '@/app/rootScreens';
import type { Screens } from '@/app/ScreenStack';

/** All screens that are not in the root stack. In a separate file, as the first screen may not need them. */
// prettier-ignore
export const tabScreens = {
  // Adding accounts
  CreateAccount: [['settings', 'signer'], lazyScreen('CreateAccountScreen', () => import('@/screens/onboarding/create/CreateAccountScreen'))],

  // Assets and history
  HomeMain: [['home'], lazyScreen('HomeScreen', () => import('@/screens/home/HomeScreen'))],
  MultiNetworkAsset: [['home'], lazyScreen('MultiNetworkAssetScreen', () => import('@/screens/assets/family/MultiNetworkAssetScreen'))],
  AssetDetail: [['home'], lazyScreen('AssetDetailScreen', () => import('@/screens/assets/detail/AssetDetailScreen'))],
  TransactionHistory: [['home'], lazyScreen('TransactionHistoryScreen', () => import('@/screens/history/TransactionHistoryScreen'))],
  TransactionDetail: [['home'], lazyScreen('TransactionDetailScreen', () => import('@/screens/history/TransactionDetailScreen'))],
  AccountInfo: [['home'], lazyScreen('AccountInfoScreen', () => import('@/screens/accountInfo/AccountInfoScreen'))],
  NFTMain: [['nfts'], lazyScreen('NFTScreen', () => import('@/screens/nft/NFTScreen'))],
  NFTDetail: [['nfts'], lazyScreen('NFTDetailScreen', () => import('@/screens/nft/detail/NFTDetailScreen'))],
  CollectionDetail: [['nfts'], lazyScreen('CollectionDetailScreen', () => import('@/screens/nft/CollectionDetailScreen'))],

  // Transactions
  Send: [['home', 'nfts'], lazyScreen('SendScreen', () => import('@/screens/send/SendScreen'))],
  Receive: [['home'], lazyScreen('ReceiveScreen', () => import('@/screens/receive/ReceiveScreen'))],
  Swap: [['home'], lazyScreen('SwapScreen', () => import('@/screens/swap/SwapScreen'))],
  ClaimableTokens: [['home'], lazyScreen('ClaimableTokensScreen', () => import('@/screens/claims/list/ClaimableTokensScreen'))],
  ClaimToken: [['home'], lazyScreen('ClaimTokenScreen', () => import('@/screens/claims/claim/ClaimTokenScreen'))],
  ClaimAllConfirmation: [['home'], lazyScreen('ClaimAllConfirmationScreen', () => import('@/screens/claims/claim/ClaimAllConfirmationScreen'))],
  TransactionConfirmation: [['home', 'nfts'], lazyScreen('TransactionConfirmationScreen', () => import('@/screens/signing/confirmation/TransactionConfirmationScreen'))],
  TransactionResult: [['home', 'nfts'], lazyScreen('TransactionResultScreen', () => import('@/screens/signing/result/TransactionResultScreen'))],

  // Other apps and links
  WebView: [['home', 'settings'], lazyScreen('WebViewScreen', () => import('@/screens/web/WebViewScreen'))],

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
  AirgapHome: [['signer'], lazyScreen('AirgapHomeScreen', () => import('@/screens/signerMode/home/AirgapHomeScreen'))],
  ImportFromOnlineWallet: [['signer'], lazyScreen('ImportFromOnlineWalletScreen', () => import('@/screens/signerMode/keyImport/ImportFromOnlineWalletScreen'))],
  RekeyAccount: [['settings'], lazyScreen('RekeyAccountScreen', () => import('@/screens/rekey/RekeyAccountScreen'))],
  RemoteSignerSettings: [['settings'], lazyScreen('RemoteSignerSettingsScreen', () => import('@/screens/remoteSigner/settings/RemoteSignerSettingsScreen'))],
  ExportAccounts: [['settings', 'signer'], lazyScreen('ExportAccountsScreen', () => import('@/screens/signerMode/export/ExportAccountsScreen'))],
  ImportRemoteSigner: [['settings'], lazyScreen('ImportRemoteSignerScreen', () => import('@/screens/remoteSigner/pairing/ImportRemoteSignerScreen'))],

  // Settings
  SettingsMain: [['settings'], lazyScreen('SettingsScreen', () => import('@/screens/settings/SettingsScreen'))],
  SecuritySettings: [['settings'], lazyScreen('SecuritySettingsScreen', () => import('@/screens/security/SecuritySettingsScreen'))],
  ChangePin: [['settings'], lazyScreen('ChangePinScreen', () => import('@/screens/security/changePin/ChangePinScreen'))],
  ShowRecoveryPhrase: [['settings'], lazyScreen('ShowRecoveryPhraseScreen', () => import('@/screens/settings/account/ShowRecoveryPhraseScreen'))],
  NotificationSettings: [['settings'], lazyScreen('NotificationSettingsScreen', () => import('@/screens/settings/notifications/NotificationSettingsScreen'))],
  ExperimentalFeatures: [['settings'], lazyScreen('ExperimentalFeaturesScreen', () => import('@/screens/settings/ExperimentalFeaturesScreen'))],
  BackupWallet: [['settings'], lazyScreen('BackupWalletScreen', () => import('@/screens/backup/create/BackupWalletScreen'))],
  AboutScreen: [['settings'], lazyScreen('AboutScreen', () => import('@/screens/settings/AboutScreen'))],
} satisfies Required<Omit<Screens, keyof typeof rootScreens | 'Main'>>;

/** A tab of its own, without a stack. */
export const DiscoverScreen = lazyScreen(
  'DiscoverScreen',
  () => import('@/screens/web/DiscoverScreen'),
);
