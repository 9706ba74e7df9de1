/** Opens the browser's share sheet. Throws where the browser has none. */
export async function share(title: string, message: string): Promise<void> {
  try {
    await navigator.share({ title, text: message });
  } catch (error) {
    if ((error as Error).name !== 'AbortError') throw error; // the user dismissed the sheet
  }
}
