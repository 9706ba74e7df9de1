import type { RefObject } from 'react';

/** Phones type on the screen. */
export function useTypedKeys(_area: RefObject<unknown>, _onKey: (key: string) => boolean): void {}
