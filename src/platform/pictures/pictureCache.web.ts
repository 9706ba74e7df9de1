/** A web page can't clear the browser's cache. */
export async function clearPictureCache(): Promise<void> {}
