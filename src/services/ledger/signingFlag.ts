let isSigning = false;

/** While the device waits for its user to sign, it must not get any other command. */
export const isLedgerSigningInProgress = (): boolean => isSigning;

export function setLedgerSigningInProgress(inProgress: boolean): void {
  isSigning = inProgress;
}
