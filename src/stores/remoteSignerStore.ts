import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';

import { appStorage } from '../platform/appStorage';
import type { RemoteSignerRequest, RemoteSignerResponse } from '../services/signer/protocol';
import type { AppMode } from '../services/signer/types';

/** This phone as a signer. */
export interface SignerConfig {
  deviceId: string;
  deviceName: string;
  /** Always false; kept for the stored form. */
  requirePinPerTxn: boolean;
}

/** A signer phone that this wallet knows. Times are ms since the epoch. */
export interface PairedSigner {
  deviceId: string;
  deviceName: string;
  pairedAt: number;
  /** Of the accounts imported from it. */
  addresses: string[];
  lastActivity?: number;
}

export interface SigningProgress {
  currentIndex: number;
  totalTransactions: number;
  status: 'idle' | 'reviewing';
}

export interface PendingSignatureRequest {
  request: RemoteSignerRequest;
  createdAt: number;
  onComplete?: (response: RemoteSignerResponse) => void;
}

export interface RemoteSignerState {
  appMode: AppMode;
  isInitialized: boolean;
  signerConfig: SignerConfig | null;
  /** The request under review on the signer. */
  pendingRequest: RemoteSignerRequest | null;
  signingProgress: SigningProgress;
  processedRequestIds: ReadonlySet<string>;
  pairedSigners: ReadonlyMap<string, PairedSigner>;
  pendingSignatureRequests: ReadonlyMap<string, PendingSignatureRequest>;
}

interface RemoteSignerActions {
  /** Reads what is stored; never fails. */
  initialize(): Promise<void>;
}

const keys = {
  mode: '@zun_remote_signer_mode',
  config: '@zun_signer_config',
  pairedSigners: '@zun_paired_signers',
  processedRequests: '@zun_processed_requests',
} as const;

async function readAppMode(): Promise<AppMode> {
  return (await appStorage.getItem(keys.mode)) === 'signer' ? 'signer' : 'wallet';
}

async function readJson<T>(key: string, absent: T): Promise<T> {
  const text = await appStorage.getItem(key);
  return text ? (JSON.parse(text) as T) : absent;
}

export const useRemoteSignerStore = create<RemoteSignerState & RemoteSignerActions>()((set) => ({
  appMode: 'wallet',
  isInitialized: false,
  signerConfig: null,
  pendingRequest: null,
  signingProgress: { currentIndex: 0, totalTransactions: 0, status: 'idle' },
  processedRequestIds: new Set(),
  pairedSigners: new Map(),
  pendingSignatureRequests: new Map(),

  initialize: async () => {
    try {
      set({
        appMode: await readAppMode(),
        signerConfig: await readJson<SignerConfig | null>(keys.config, null),
        pairedSigners: new Map(await readJson<[string, PairedSigner][]>(keys.pairedSigners, [])),
        processedRequestIds: new Set(await readJson<string[]>(keys.processedRequests, [])),
        isInitialized: true,
      });
    } catch (error) {
      console.error('[RemoteSignerStore] Failed to initialize:', error);
      set({ isInitialized: true });
    }
  },
}));

let modeAtStart: Promise<AppMode> | undefined;

/** The mode in which this run of the app started: one chosen later counts from the next start on. */
export function getAppModeEarly(): Promise<AppMode> {
  modeAtStart ??= readAppMode().catch(() => 'wallet');
  return modeAtStart;
}

export const useAppMode = () => useRemoteSignerStore((state) => state.appMode);
export const useIsSignerMode = () => useAppMode() === 'signer';
export const useSignerConfig = () => useRemoteSignerStore((state) => state.signerConfig);
export const usePendingRequest = () => useRemoteSignerStore((state) => state.pendingRequest);
export const useSigningProgress = () => useRemoteSignerStore((state) => state.signingProgress);
export const usePairedSigners = () => useRemoteSignerStore((state) => state.pairedSigners);
export const usePairedSignersArray = () =>
  useRemoteSignerStore(useShallow((state) => [...state.pairedSigners.values()]));
export const useRemoteSignerInitialized = () =>
  useRemoteSignerStore((state) => state.isInitialized);
