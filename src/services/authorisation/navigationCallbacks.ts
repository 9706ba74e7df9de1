import type { SigningResult } from '@/services/transactions/types';

/** Closes the signing screen and no other: a dApp's request may lie above it by then. */
type Leave = () => void;

/** How the opener of the universal signing screen learns its outcome: route parameters hold no functions. */
export interface NavigationCallbacks {
  onSuccess: (result: SigningResult, leave: Leave) => Promise<void> | void;
  onReject: (leave: Leave) => Promise<void> | void;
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
