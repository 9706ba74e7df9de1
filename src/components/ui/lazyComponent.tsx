import { type ComponentType, useEffect, useState } from 'react';
import { holdUncaughtErrors } from '@/platform/runtime/uncaughtErrors';

interface LazyOptions {
  /** Shown until the code has loaded. Nothing by default. */
  Fallback?: ComponentType;
  /** Called after the loaded component has rendered. */
  onRendered?: () => void;
}

export type LazyComponent<Props> = ComponentType<Props> & {
  load(): Promise<unknown>;
  /** Like `load`, but for code that may never be needed: an error in it is only reported once the component renders. */
  preload(): Promise<unknown>;
};

/**
 * A component whose code is loaded when it first renders, or earlier. If the code is there, it renders at once. With
 * React's `lazy` there would always be a fallback, which React shows for at least 300 ms.
 */
export function lazyComponent<Name extends string, Props extends object>(
  name: Name,
  importCode: () => Promise<Record<Name, ComponentType<Props>>>,
  { Fallback, onRendered }: LazyOptions = {},
): LazyComponent<Props> {
  let code: ComponentType<Props> | undefined;
  let reportErrors = () => {};

  async function load() {
    code = (await importCode())[name];
    // Missing on phones after an error in the code, which was reported as uncaught
    if (!code) throw new Error(`${name} could not be loaded`);
    return code;
  }

  function preload() {
    let loading: Promise<unknown> | undefined;
    reportErrors = holdUncaughtErrors(() => (loading = load()));
    return loading!;
  }

  function Lazy(props: Props) {
    const [Loaded, setLoaded] = useState(() => code);
    const [failure, setFailure] = useState<{ error: unknown }>();

    useEffect(() => {
      if (Loaded) return onRendered?.();
      reportErrors();
      load().then(
        (loaded) => setLoaded(() => loaded),
        (error) => setFailure({ error }),
      );
    }, [Loaded]);

    if (failure) throw failure.error;
    if (Loaded) return <Loaded {...props} />;
    return Fallback ? <Fallback /> : null;
  }

  return Object.assign(Lazy, { load, preload });
}
