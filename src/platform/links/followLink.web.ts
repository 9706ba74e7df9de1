/** A browser knows none of the app's schemes: its links come back as those from elsewhere do. */
export async function followLink(link: string): Promise<void> {
  window.location.replace(`#link=${encodeURIComponent(link)}`);
}
