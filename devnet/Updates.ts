import { createHash, createPrivateKey, randomUUID, sign } from 'node:crypto';

/** The DER header before an Ed25519 seed (RFC 8410) */
const PKCS8_PREFIX = Buffer.from('302e020100300506032b657004220420', 'hex');

/** The same name always gets the same key: the browser build contains the public key of 'updates'. */
const signingKeyFor = (name: string) =>
  createPrivateKey({
    key: Buffer.concat([PKCS8_PREFIX, createHash('sha256').update(`devnet ${name}`).digest()]),
    format: 'der',
    type: 'pkcs8',
  });

/** 'unlisted': missing in the allow-list. 'forged': signed with another key. */
export type UpdateFlaw = 'unlisted' | 'forged';

/** The update server, and the lists of valid and revoked updates on the wallet's website. */
export class Updates {
  /** The update that is served */
  latest?: { manifest: string; signature: string };
  readonly allowList = {
    validUpdates: [] as { ids: string[] }[],
    revokedUpdates: [] as string[],
  };
  #latestId?: string;

  publish(flaw?: UpdateFlaw): string {
    const id = randomUUID();
    const manifest = JSON.stringify({ id, createdAt: new Date().toISOString() });
    const key = signingKeyFor(flaw === 'forged' ? 'attacker' : 'updates');
    this.latest = {
      manifest,
      signature: sign(null, Buffer.from(manifest), key).toString('base64'),
    };
    if (flaw !== 'unlisted') this.allowList.validUpdates.push({ ids: [id] });
    return (this.#latestId = id);
  }

  /** A revoked update stays in the allow-list, and is still served. */
  revoke(id = this.#latestId): void {
    if (id) this.allowList.revokedUpdates.push(id);
  }
}
