let isSigning = false;

/** While a signature is under way the device must not get any other question. */
export const isLedgerSigningInProgress = (): boolean => isSigning;

export function setLedgerSigningInProgress(inProgress: boolean): void {
  isSigning = inProgress;
}
