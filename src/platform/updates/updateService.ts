import * as Updates from 'expo-updates';

import type { UpdateService } from './types';

/** Replaces the native errors, which consist of the names of functions and hosts. */
const failWith = (advice: string) => (cause: unknown) => {
  throw new Error(advice, { cause });
};

export const updateService: UpdateService = {
  get isEnabled() {
    return Updates.isEnabled;
  },
  async check() {
    if (!Updates.isEnabled) throw new Error('Look for a new version in the app store.');
    const advice = 'Check your connection and try again.';
    return (await Updates.checkForUpdateAsync().catch(failWith(advice))).manifest;
  },
  async fetch() {
    const advice = 'Check your connection and this phone’s free storage, and try again.';
    return (await Updates.fetchUpdateAsync().catch(failWith(advice))).manifest;
  },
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
