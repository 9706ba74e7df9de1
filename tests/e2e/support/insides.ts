import type { Page } from '@playwright/test';

/** Calls a method of what a context of the app provides, found where React keeps it: the app gives it to nobody. */
function callProvided(page: Page, method: string, ...args: unknown[]) {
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
      throw new Error(`Nothing provides ${method}`);
    },
    { method, args },
  );
}

export interface OpenRoute {
  name: string;
  params?: object;
  state?: { routes: OpenRoute[] };
}

/** Replaces all that is open. */
export const setRoutes = (page: Page, ...routes: OpenRoute[]) =>
  callProvided(page, 'resetRoot', { routes });

export const currentRoute = async (page: Page) =>
  ((await callProvided(page, 'getCurrentRoute')) as OpenRoute | undefined)?.name;

/** What the auto-lock does when its time is up. */
export const lock = (page: Page) => callProvided(page, 'lock');
