interface SignerAuthHandoff {
  requestId: string;
  /** Not set if the user was authenticated by biometrics. */
  pin?: string;
}

/** Passes the PIN from the review screen to the signing screen, as route parameters must not contain secrets. */
let handoff: SignerAuthHandoff | undefined;

export function setSignerAuthHandoff(requestId: string, pin?: string): void {
  handoff = { requestId, pin };
}

/** Returns the PIN only once, and only for the request for which it was entered. */
export function takeSignerAuthHandoff(requestId: string): string | undefined {
  const current = handoff;
  handoff = undefined;
  return current?.requestId === requestId ? current.pin : undefined;
}
