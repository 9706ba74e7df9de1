const CACHE_TTL_MS = 15 * 60_000;

/** Caches a provider's token list. If loading it again fails, the old list is used. */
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
      this.expiry = performance.now() + CACHE_TTL_MS;
    } catch (error) {
      console.error(this.failureLog, error);
    }
    return this.tokens;
  }

  async find(id: number): Promise<Token | undefined> {
    await this.list();
    return this.getCached(id);
  }

  /** Returns the token from the cache, even if it has expired. */
  getCached(id: number): Token | undefined {
    return this.byId.get(id);
  }
}
