import * as Updates from 'expo-updates';

import type { UpdateService } from './types';

export const updateService: UpdateService = {
  get isEnabled() {
    return Updates.isEnabled;
  },
  async check() {
    if (!Updates.isEnabled) throw new Error('This build takes no updates over the air');
    return (await Updates.checkForUpdateAsync()).manifest;
  },
  fetch: async () => (await Updates.fetchUpdateAsync()).manifest,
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
