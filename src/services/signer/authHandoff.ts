interface SignerAuthHandoff {
  requestId: string;
  /** Absent after a finger or face. */
  pin?: string;
}

/** Carries a PIN from the review to the signing without putting it into the navigation's state. */
let handoff: SignerAuthHandoff | undefined;

export function setSignerAuthHandoff(requestId: string, pin?: string): void {
  handoff = { requestId, pin };
}

/** Gives the PIN once, and only for the request that it was entered for. */
export function takeSignerAuthHandoff(requestId: string): string | undefined {
  const taken = handoff;
  handoff = undefined;
  return taken?.requestId === requestId ? taken.pin : undefined;
}
