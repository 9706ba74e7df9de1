const LIFETIME = 15 * 60_000;

/** A provider's list of tokens. One that can't be read afresh is the last that was, or empty. */
export class TokenCache<Token extends { id: number }> {
  private tokens: Token[] = [];
  private byId = new Map<number, Token>();
  private expiry = 0;

  constructor(
    private readonly load: () => Promise<Token[]>,
    private readonly failureLog: string,
  ) {}

  async list(): Promise<Token[]> {
    if (performance.now() < this.expiry) return this.tokens;
    try {
      this.tokens = await this.load();
      this.byId = new Map();
      for (const token of this.tokens) if (!this.byId.has(token.id)) this.byId.set(token.id, token);
      this.expiry = performance.now() + LIFETIME;
    } catch (error) {
      console.error(this.failureLog, error);
    }
    return this.tokens;
  }

  async find(id: number): Promise<Token | undefined> {
    await this.list();
    return this.remembered(id);
  }

  /** However old the list is. */
  remembered(id: number): Token | undefined {
    return this.byId.get(id);
  }
}
