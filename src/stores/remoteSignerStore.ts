import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';

import { findRequestProblem } from '@/services/signer/checkRequest';
import type { AppMode } from '@/services/signer/types';
import { pendingSignatureActions } from './remoteSigner/pendingSignatures';
import {
  addProcessedRequests,
  changePairedSigners,
  readAppMode,
  readPairedSigners,
  readProcessedRequests,
  readSignerConfig,
  writeAppMode,
  writeSignerConfig,
} from './remoteSigner/storage';
import type { RemoteSignerActions, RemoteSignerState, SigningProgress } from './remoteSigner/types';

export type * from './remoteSigner/types';

const noProgress: SigningProgress = { currentIndex: 0, totalTransactions: 0, status: 'idle' };

/** The app's mode, and the state of air-gapped signing for both phones: the wallet and the signer. */
export const useRemoteSignerStore = create<RemoteSignerState & RemoteSignerActions>()(
  (set, get) => ({
    appMode: 'wallet',
    isInitialized: false,
    signerConfig: null,
    pendingRequest: null,
    signingProgress: noProgress,
    processedRequestIds: new Set(),
    pairedSigners: new Map(),
    pendingSignatureRequests: new Map(),

    initialize: async () => {
      const [appMode, signerConfig, pairedSigners, processed] = await Promise.all([
        readOrUndefined(readAppMode),
        readOrUndefined(readSignerConfig),
        readOrUndefined(readPairedSigners),
        readOrUndefined(readProcessedRequests),
      ]);
      set((state) => ({
        appMode: appMode ?? state.appMode,
        signerConfig: signerConfig ?? state.signerConfig,
        pairedSigners: pairedSigners ?? state.pairedSigners,
        processedRequestIds: new Set([...(processed ?? []), ...state.processedRequestIds]),
        isInitialized: true,
      }));
    },

    setAppMode: async (appMode) => {
      await rethrowLogged('Failed to set app mode', () => writeAppMode(appMode));
      set({ appMode });
      console.log('[RemoteSignerStore] App mode set to:', appMode);
    },

    initializeSignerConfig: async (deviceName) => {
      const signerConfig = { deviceId: newDeviceId(), deviceName, requirePinPerTxn: false };
      await rethrowLogged('Failed to initialize signer config', () =>
        writeSignerConfig(signerConfig),
      );
      set({ signerConfig });
      console.log('[RemoteSignerStore] Signer config initialized:', signerConfig.deviceId);
    },

    updateSignerDeviceName: async (deviceName) => {
      const { signerConfig } = get();
      if (!signerConfig) throw new Error('Signer config not initialized');
      const renamed = { ...signerConfig, deviceName };
      await writeSignerConfig(renamed);
      set({ signerConfig: renamed });
    },

    setPendingRequest: (pendingRequest) =>
      set({
        pendingRequest,
        signingProgress: pendingRequest
          ? {
              currentIndex: 0,
              totalTransactions: pendingRequest.txns.length,
              status: 'reviewing',
            }
          : noProgress,
      }),

    setSigningProgress: (progress) =>
      set(({ signingProgress }) => ({ signingProgress: { ...signingProgress, ...progress } })),

    validateRequest: (request) => {
      const error = findRequestProblem(request, get().processedRequestIds);
      return { valid: error === undefined, error };
    },

    markRequestProcessed: (requestId) => {
      const processedRequestIds = new Set([...get().processedRequestIds, requestId]);
      set({ processedRequestIds });
      addProcessedRequests(processedRequestIds).catch((error) =>
        console.warn('[RemoteSignerStore] Failed to persist processed requests:', error),
      );
    },

    isRequestProcessed: (requestId) => get().processedRequestIds.has(requestId),

    addPairedSigner: async (signer) => {
      const pairedSigners = await changePairedSigners((signers) =>
        signers.set(signer.deviceId, signer),
      );
      set({ pairedSigners });
      console.log('[RemoteSignerStore] Added paired signer:', signer.deviceId);
    },

    removePairedSigner: async (deviceId) => {
      set({ pairedSigners: await changePairedSigners((signers) => signers.delete(deviceId)) });
      console.log('[RemoteSignerStore] Removed paired signer:', deviceId);
    },

    updateSignerActivity: async (deviceId) => {
      const pairedSigners = await changePairedSigners((signers) => {
        const signer = signers.get(deviceId);
        if (signer) signers.set(deviceId, { ...signer, lastActivity: Date.now() });
      });
      set({ pairedSigners });
    },

    getSignerInfo: (deviceId) => get().pairedSigners.get(deviceId),

    ...pendingSignatureActions(set, get),
  }),
);

/** So that one value that can't be read doesn't keep the others from being loaded. */
async function readOrUndefined<T>(read: () => Promise<T>): Promise<T | undefined> {
  try {
    return await read();
  } catch (error) {
    console.error('[RemoteSignerStore] Failed to initialize:', error);
    return undefined;
  }
}

async function rethrowLogged(message: string, write: () => Promise<void>): Promise<void> {
  try {
    await write();
  } catch (error) {
    console.error(`[RemoteSignerStore] ${message}:`, error);
    throw error;
  }
}

const newDeviceId = () =>
  `zun-signer-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;

let modeAtStart: Promise<AppMode> | undefined;

/** The mode in which the app was started. A mode chosen since then only applies after a restart. */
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
