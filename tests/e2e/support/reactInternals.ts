import type { Page } from '@playwright/test';

/** Calls a method on the value of a React context. Finds it in React's internal tree, as the app doesn't expose it. */
export function callContextMethod(page: Page, method: string, ...args: unknown[]) {
  return page.evaluate(
    ({ method, args }) => {
      type Provided = Record<string, (...args: unknown[]) => unknown>;
      type Fiber = { child?: Fiber; sibling?: Fiber; memoizedProps?: { value?: Provided } };
      const root = document.getElementById('root')!;
      const [, container] = Object.entries(root).find(([key]) => key.startsWith('__reactCont'))!;
      const fibers: Fiber[] = [container.stateNode.current];
      for (const { child, sibling, memoizedProps } of fibers) {
        const provided = memoizedProps?.value;
        if (typeof provided?.[method] === 'function') return provided[method](...args);
        fibers.push(...[child, sibling].filter((fiber) => fiber !== undefined && fiber !== null));
      }
      throw new Error(`No context has the method ${method}`);
    },
    { method, args },
  );
}

export interface OpenRoute {
  name: string;
  params?: object;
  state?: { routes: OpenRoute[] };
}

/** Replaces the whole navigation state. */
export const setRoutes = (page: Page, ...routes: OpenRoute[]) =>
  callContextMethod(page, 'resetRoot', { routes });

export const currentRoute = async (page: Page) =>
  ((await callContextMethod(page, 'getCurrentRoute')) as OpenRoute | undefined)?.name;

/** Locks the app like the auto-lock does. */
export const lock = (page: Page) => callContextMethod(page, 'lock');
