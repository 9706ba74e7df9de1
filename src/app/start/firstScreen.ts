let markRendered = () => {};
const rendered = new Promise<void>((resolve) => (markRendered = resolve));

/** What is not needed to show something waits for this. */
export const firstScreen = { rendered, markRendered };
