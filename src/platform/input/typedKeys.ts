import type { RefObject } from 'react';

/** Phones have no hardware keyboard. */
export function useTypedKeys(_area: RefObject<unknown>, _onKey: (key: string) => boolean): void {}
