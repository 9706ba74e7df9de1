/** No page can keep pictures from being taken of it. */
export const forbidPictures = async (_owner: string): Promise<void> => {};

export const allowPictures = async (_owner: string): Promise<void> => {};
