import type { ReactElement } from 'react';
import { ErrorBoundary } from './ErrorBoundary';

interface ScreenLayoutProps {
  route: { name: string; params?: unknown };
  navigation: { canGoBack(): boolean; goBack(): void };
  children: ReactElement;
}

/** For a navigator's `screenLayout`: each screen gets its own error boundary. `first` is the navigator's first screen. */
export const screenErrorBoundary = (first: string) =>
  function ScreenWithErrorBoundary({ route, navigation, children }: ScreenLayoutProps) {
    const canGoBack = route.name !== first && navigation.canGoBack();
    const onBack = canGoBack ? () => navigation.goBack() : undefined;
    return <ErrorBoundary screen={{ params: route.params, onBack }}>{children}</ErrorBoundary>;
  };
