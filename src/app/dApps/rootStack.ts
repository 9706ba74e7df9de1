import { CommonActions, type NavigationContainerRef } from '@react-navigation/native';

import type { RouteParamList } from '@/navigation/routes';

export interface RootRoute {
  name: string;
  params?: object;
}

/** The screens of the root stack, lowest first. */
export interface RootStack {
  /** Nothing while the navigator is not ready. */
  routes(): RootRoute[] | undefined;
  /** Screens that stay keep their state. */
  show(routes: RootRoute[]): void;
  onChange(listener: () => void): () => void;
}

export const rootStackOf = (container: NavigationContainerRef<RouteParamList>): RootStack => ({
  routes: () => (container.isReady() ? container.getRootState()?.routes : undefined),
  show(routes) {
    const state = { ...container.getRootState(), routes, index: routes.length - 1 };
    container.dispatch(CommonActions.reset(state as never));
  },
  onChange: (listener) => container.addListener('state', listener),
});
