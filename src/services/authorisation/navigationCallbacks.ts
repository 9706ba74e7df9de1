import type { SigningResult } from '@/services/transactions/types';

/** Closes the signing screen, even if another screen, such as a dApp's request, is open above it. */
type Close = () => void;

/** Callbacks for the outcome of the signing screen. They are kept here, as route parameters can't contain functions. */
export interface NavigationCallbacks {
  onSuccess: (result: SigningResult, close: Close) => Promise<void> | void;
  onReject: (close: Close) => Promise<void> | void;
}

const registry = new Map<string, NavigationCallbacks>();

const generateCallbackId = () => `cb_${Date.now()}_${Math.random().toString(36).slice(2, 9)}`;

export function registerNavigationCallbacks(callbacks: NavigationCallbacks): string {
  let id = generateCallbackId();
  while (registry.has(id)) id = generateCallbackId();
  registry.set(id, callbacks);
  return id;
}

export function getNavigationCallbacks(id?: string): NavigationCallbacks | undefined {
  return id ? registry.get(id) : undefined;
}

export function clearNavigationCallbacks(id?: string): void {
  if (id) registry.delete(id);
}
