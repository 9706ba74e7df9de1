/** The message in a provider's error response. Undefined if there is none, for example in a gateway's error page. */
export function readErrorMessage(body: string): string | undefined {
  try {
    const { message } = JSON.parse(body);
    return typeof message === 'string' && message !== '' ? message : undefined;
  } catch {
    return undefined;
  }
}
