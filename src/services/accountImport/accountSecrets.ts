export interface ScannedAccountSecret {
  mnemonic?: string;
  /** 128 hexadecimal digits. */
  privateKey?: string;
}

/** As bytes, since a text could never be overwritten. Empty where there is none. */
const held = new Map<string, Record<keyof ScannedAccountSecret, Uint8Array>>();

/** Phrases and keys wait here, in memory only, until the account is in the wallet. */
export function storeAccountSecret({ mnemonic, privateKey }: ScannedAccountSecret): string {
  const id = `account_secret_${Date.now()}_${Math.random().toString(36).slice(2, 10)}`;
  const bytesOf = (text = '') => new TextEncoder().encode(text);
  held.set(id, { mnemonic: bytesOf(mnemonic), privateKey: bytesOf(privateKey) });
  return id;
}

/** Ask only at the moment of the import, and keep nothing of the answer. */
export function getAccountSecret(id: string): ScannedAccountSecret | undefined {
  const secret = held.get(id);
  const textOf = (bytes: Uint8Array) => new TextDecoder().decode(bytes) || undefined;
  return secret && { mnemonic: textOf(secret.mnemonic), privateKey: textOf(secret.privateKey) };
}

export function clearAccountSecret(id: string | undefined): void {
  if (!id) return;
  for (const bytes of Object.values(held.get(id) ?? {})) bytes.fill(0);
  held.delete(id);
}

export function clearAccountSecrets(ids: (string | undefined)[]): void {
  ids.forEach(clearAccountSecret);
}

export function clearAllAccountSecrets(): void {
  clearAccountSecrets([...held.keys()]);
}
