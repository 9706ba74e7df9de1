import * as Updates from 'expo-updates';

import type { UpdateService } from './types';

/** Replaces the native errors, which consist of the names of functions and hosts. */
const explainFailure = (cause: unknown): never => {
  throw new Error('Check your connection and try again.', { cause });
};

export const updateService: UpdateService = {
  get isEnabled() {
    return Updates.isEnabled;
  },
  async check() {
    if (!Updates.isEnabled) throw new Error('Look for a new version in the app store.');
    return (await Updates.checkForUpdateAsync().catch(explainFailure)).manifest;
  },
  fetch: async () => (await Updates.fetchUpdateAsync().catch(explainFailure)).manifest,
  pendingId() {
    const { isUpdatePending, downloadedManifest } = Updates.latestContext;
    return isUpdatePending ? downloadedManifest?.id : undefined;
  },
  onChange(listener) {
    const subscription = Updates.addUpdatesStateChangeListener(listener);
    return () => subscription.remove();
  },
  reload: () => Updates.reloadAsync(),
  running() {
    const { updateId: id, isEmbeddedLaunch, createdAt } = Updates;
    return id && !isEmbeddedLaunch ? { id, createdAt: createdAt ?? undefined } : undefined;
  },
};
