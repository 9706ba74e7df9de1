/** No page can keep pictures from being taken of it. */
export const preventScreenCapture = async (_owner: string): Promise<void> => {};

export const allowScreenCapture = async (_owner: string): Promise<void> => {};
