let isDrawn = () => {};
const drawn = new Promise<void>((resolve) => (isDrawn = resolve));

/** What is not needed to show something waits for this. */
export const firstScreen = { drawn, isDrawn };
