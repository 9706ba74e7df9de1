/** The origins that a web view may load: those it was opened with, and those that a load was redirected to. */
export class AllowedOrigins {
  private readonly origins = new Set<string>();
  private firstUrl?: string;
  private hasLoaded = false;

  add(url: string | undefined): void {
    const origin = originOf(url);
    if (origin) this.origins.add(origin);
  }

  loadStarted(url: string | undefined): void {
    if (!url) return;
    this.firstUrl ??= url;
    this.add(url);
  }

  loadEnded(): void {
    this.hasLoaded = true;
  }

  /** Whether a page may load in the web view. Others open outside of it. */
  allows(request: NavigationRequest, sourceUri?: string, callerDecision?: boolean): boolean {
    const { url, isTopFrame, mainDocumentURL } = request;
    if (!url || callerDecision === false) return false;
    if (!this.firstUrl || url === this.firstUrl || url === sourceUri) return true;
    if (isTopFrame === false) return true;
    if (mainDocumentURL && mainDocumentURL !== url) return true;
    // A redirect: nobody has seen a link yet. Only iOS asks about it after the load has started
    const isRedirect = !this.hasLoaded && /^https?:/i.test(url);
    if (isRedirect || callerDecision) this.add(url);
    const origin = originOf(url);
    return origin !== undefined && this.origins.has(origin);
  }
}

export interface NavigationRequest {
  url?: string;
  isTopFrame?: boolean;
  mainDocumentURL?: string;
}

function originOf(url: string | undefined): string | undefined {
  try {
    const { protocol, host } = new URL(url ?? '');
    return `${protocol}//${host}`;
  } catch {
    return undefined;
  }
}
