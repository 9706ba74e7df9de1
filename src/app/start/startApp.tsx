import { registerRootComponent } from 'expo';
import type { ComponentType } from 'react';
import { reloadApp } from '@/platform/runtime/reloadApp';
import { onUncaughtError } from '@/platform/runtime/uncaughtErrors';
import { recordFailedStart } from '@/platform/updates/failedStarts';
import { FailurePage } from '../FailurePage';

/**
 * Loads and renders the app. After an error before the first render, `expo-updates` rolls back a new update. If there is
 * nothing to roll back, the failure page is shown.
 */
export function startApp(load: () => ComponentType): void {
  let App: ComponentType | undefined;
  let failure: { error: unknown } | undefined;
  let isRollingBack: boolean | undefined;

  onUncaughtError((error) => {
    failure ??= { error };
    isRollingBack ??= recordFailedStart();
    return !isRollingBack;
  });
  registerRootComponent(function Root() {
    if (isRollingBack) return null; // if anything was rendered, the update would count as working
    if (App && !failure) return <App />;
    return <FailurePage error={failure?.error} onRetry={() => void reloadApp()} />;
  });
  App = load();
}
