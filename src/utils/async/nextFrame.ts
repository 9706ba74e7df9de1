/**
 * Resolves when an animation that has just been started is running. Unlike React, it then isn't blocked by the rendering of
 * a large screen.
 */
export const nextFrame = (): Promise<void> =>
  new Promise((resolve) => requestAnimationFrame(() => resolve()));
