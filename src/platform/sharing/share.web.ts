/** Opens the browser's share sheet, and fails where there is none. */
export async function share(title: string, message: string): Promise<void> {
  try {
    await navigator.share({ title, text: message });
  } catch (error) {
    if ((error as Error).name !== 'AbortError') throw error; // closing the sheet is no failure
  }
}
