import type { WalletRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import type { AppQueryUri } from './arc0090/types';

export interface KeyregRouteParams {
  address: string;
  /** The keys are in base64url. */
  votekey?: string;
  selkey?: string;
  sprfkey?: string;
  votefst?: number;
  votelst?: number;
  votekd?: number;
  fee?: number;
  note?: string;
  isOnline: boolean;
  networkId: NetworkId;
}

export interface AppCallRouteParams {
  /** The zero address stands for the active account. */
  senderAddress: string;
  appId: number;
  foreignApps: number[];
  method?: string;
  args: string[];
  boxes: string[];
  foreignAssets: number[];
  foreignAccounts: string[];
  fee?: number;
  note?: string;
  networkId: NetworkId;
}

export interface AppInfoRouteParams {
  appId: number;
  networkId: NetworkId;
  queryParams: AppQueryUri['params'];
}

/** The tabs that contain a payment form. */
type FormTab = 'Home' | 'NFTs';

/** The payment form that has opened the scanner. */
export interface ScanningForm {
  tab: FormTab;
  /** Whether somebody has chosen what to send, and thereby on which network. */
  hasChosenToken: boolean;
}

/** Every screen that something from outside the app can open. */
export type LinkRoute =
  | { screen: 'Main'; tab?: undefined; params?: undefined }
  | { tab: 'Home'; screen: 'HomeMain' | 'Receive' | 'AssetDetail'; params?: object }
  | { tab: FormTab; screen: 'Send'; params?: object }
  | { tab: 'Friends'; screen: 'MessagesInbox' | 'Chat'; params?: { friendAddress: string } }
  | { screen: 'KeyregConfirm'; tab?: undefined; params: KeyregRouteParams }
  | { screen: 'AppCallConfirm'; tab?: undefined; params: AppCallRouteParams }
  | { screen: 'AppInfoModal'; tab?: undefined; params: AppInfoRouteParams }
  | { screen: 'WalletConnectPairing'; tab?: undefined; params: { uri: string } }
  | { screen: 'WalletConnectError'; tab?: undefined; params: { error: string } };

/** The functions of the app that `DeepLinkService` needs. */
export interface LinkHost {
  /** Resolves when a screen can be opened without interrupting the user, or to false if there is no wallet yet. */
  whenReady(): Promise<boolean>;
  open(route: LinkRoute): void;
  currentNetwork(): NetworkId;
  switchNetwork(networkId: NetworkId): Promise<void>;
  readWallet(): Promise<WalletRecord | null>;
  setActiveAccount(accountId: string): Promise<void>;
  isMessagingEnabled(): boolean;
  /** Whether an asset that the wallet knows has this name or symbol. */
  isAssetName(text: string): boolean;
  /** Accepts "wc:" links of both versions. Error messages can be shown and logged, as they contain no keys. */
  pair(uri: string): Promise<void>;
  /** Only set for a code that was scanned in a payment form. */
  form?: ScanningForm;
}
