import { createHash, createPrivateKey, randomUUID, sign } from 'node:crypto';

/** How an Ed25519 seed is wrapped for Node (RFC 8410) */
const PKCS8_PREFIX = Buffer.from('302e020100300506032b657004220420', 'hex');

/** Always the same for a name: the browser build knows the public key of 'updates'. */
const keyOf = (name: string) =>
  createPrivateKey({
    key: Buffer.concat([PKCS8_PREFIX, createHash('sha256').update(`devnet ${name}`).digest()]),
    format: 'der',
    type: 'pkcs8',
  });

/** What is wrong with an update: the allow-list doesn't name it, or a stranger signed it. */
export type Flaw = 'unlisted' | 'forged';

/** The update server, and what the wallet's site says about its updates. */
export class Updates {
  /** The one that is served: the text of its manifest, and the signature over that text */
  newest?: { manifest: string; signature: string };
  readonly allowList = {
    validUpdates: [] as { ids: string[] }[],
    revokedUpdates: [] as string[],
  };
  #newestId?: string;

  publish(flaw?: Flaw): string {
    const id = randomUUID();
    const manifest = JSON.stringify({ id, createdAt: new Date().toISOString() });
    const key = keyOf(flaw === 'forged' ? 'stranger' : 'updates');
    this.newest = {
      manifest,
      signature: sign(null, Buffer.from(manifest), key).toString('base64'),
    };
    if (flaw !== 'unlisted') this.allowList.validUpdates.push({ ids: [id] });
    return (this.#newestId = id);
  }

  /** It stays listed, and the server goes on serving it. */
  revoke(id = this.#newestId): void {
    if (id) this.allowList.revokedUpdates.push(id);
  }
}
