export interface ScannedAccountSecret {
  mnemonic?: string;
  /** 128 hexadecimal digits. */
  privateKey?: string;
}

const held = new Map<string, ScannedAccountSecret>();

/** Scanned phrases and keys wait here, in memory only, until the account is in the wallet. */
export function storeAccountSecret(secret: ScannedAccountSecret): string {
  const id = `account_secret_${Date.now()}_${Math.random().toString(36).slice(2, 10)}`;
  held.set(id, { ...secret });
  return id;
}

export function getAccountSecret(id: string): ScannedAccountSecret | undefined {
  const secret = held.get(id);
  return secret && { ...secret };
}

export function clearAccountSecret(id: string | undefined): void {
  if (id) held.delete(id);
}

export function clearAccountSecrets(ids: (string | undefined)[]): void {
  ids.forEach(clearAccountSecret);
}

export function clearAllAccountSecrets(): void {
  held.clear();
}
