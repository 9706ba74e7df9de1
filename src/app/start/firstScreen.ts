let markRendered = () => {};
const rendered = new Promise<void>((resolve) => (markRendered = resolve));

/** Everything that the first screen doesn't need waits for `rendered`, so that the app starts faster. */
export const firstScreen = { rendered, markRendered };
