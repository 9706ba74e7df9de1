import type { ReactElement } from 'react';
import { ErrorBoundary } from './ErrorBoundary';

interface ScreenLayoutProps {
  route: { name: string; params?: unknown };
  navigation: { canGoBack(): boolean; goBack(): void };
  children: ReactElement;
}

/** A navigator's layout: a screen that can't be drawn takes no other along. `first` is the one it opens with. */
export const screenErrorBoundary = (first: string) =>
  function ScreenWithErrorBoundary({ route, navigation, children }: ScreenLayoutProps) {
    const canGoBack = route.name !== first && navigation.canGoBack();
    const onBack = canGoBack ? () => navigation.goBack() : undefined;
    return <ErrorBoundary screen={{ params: route.params, onBack }}>{children}</ErrorBoundary>;
  };
