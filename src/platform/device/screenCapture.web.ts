/** A web page can't prevent screenshots. */
export const preventScreenCapture = async (_owner: string): Promise<void> => {};

export const allowScreenCapture = async (_owner: string): Promise<void> => {};
