import type { WalletRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import type { AppQueryUri } from './arc0090/types';

export interface KeyregRouteParams {
  address: string;
  /** The keys are base64url, as the link gave them. */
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

/** Every screen that something from outside the app can open. */
export type LinkRoute =
  | { screen: 'Main'; tab?: undefined; params?: undefined }
  | { tab: 'Home'; screen: 'HomeMain' | 'Send' | 'Receive' | 'AssetDetail'; params?: object }
  | { tab: 'Friends'; screen: 'MessagesInbox' | 'Chat'; params?: { friendAddress: string } }
  | { screen: 'KeyregConfirm'; tab?: undefined; params: KeyregRouteParams }
  | { screen: 'AppCallConfirm'; tab?: undefined; params: AppCallRouteParams }
  | { screen: 'AppInfoModal'; tab?: undefined; params: AppInfoRouteParams }
  | { screen: 'WalletConnectError'; tab?: undefined; params: { error: string } };

/** What the router needs of the app above it. */
export interface LinkHost {
  /** Completes when a screen can be opened and interrupts nobody. False when there is no wallet yet. */
  whenReady(): Promise<boolean>;
  open(route: LinkRoute): void;
  currentNetwork(): NetworkId;
  switchNetwork(networkId: NetworkId): Promise<void>;
  readWallet(): Promise<WalletRecord | null>;
  setActiveAccount(accountId: string): Promise<void>;
  isMessagingEnabled(): boolean;
  /** Takes a "wc:" link of either version. A failure's message is fit for the screen and the log. */
  pair(uri: string): Promise<void>;
}
