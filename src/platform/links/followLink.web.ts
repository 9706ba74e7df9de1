/** Browsers don't support the app's URL schemes, so the link is passed to `onIncomingLink`. */
export async function followLink(link: string): Promise<void> {
  window.location.replace(`#link=${encodeURIComponent(link)}`);
}
