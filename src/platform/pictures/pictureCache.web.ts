/** Pictures are in the browser's own cache, which no page can clear. */
export async function clearPictureCache(): Promise<void> {}
