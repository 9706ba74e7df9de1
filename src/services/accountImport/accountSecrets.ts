export interface ScannedAccountSecret {
  mnemonic?: string;
  /** 128 hexadecimal digits. */
  privateKey?: string;
}

/** Stored as bytes, as strings can't be wiped. Missing values are empty. */
const secrets = new Map<string, Record<keyof ScannedAccountSecret, Uint8Array>>();

/** Keeps a recovery phrase or key in memory until its account is imported. */
export function storeAccountSecret({ mnemonic, privateKey }: ScannedAccountSecret): string {
  const id = `account_secret_${Date.now()}_${Math.random().toString(36).slice(2, 10)}`;
  const bytesOf = (text = '') => new TextEncoder().encode(text);
  secrets.set(id, { mnemonic: bytesOf(mnemonic), privateKey: bytesOf(privateKey) });
  return id;
}

/** Call this only for the import itself, and don't keep the result. */
export function getAccountSecret(id: string): ScannedAccountSecret | undefined {
  const secret = secrets.get(id);
  const textOf = (bytes: Uint8Array) => new TextDecoder().decode(bytes) || undefined;
  return secret && { mnemonic: textOf(secret.mnemonic), privateKey: textOf(secret.privateKey) };
}

export function clearAccountSecret(id: string | undefined): void {
  if (!id) return;
  for (const bytes of Object.values(secrets.get(id) ?? {})) bytes.fill(0);
  secrets.delete(id);
}

export function clearAccountSecrets(ids: (string | undefined)[]): void {
  ids.forEach(clearAccountSecret);
}

export function clearAllAccountSecrets(): void {
  clearAccountSecrets([...secrets.keys()]);
}
