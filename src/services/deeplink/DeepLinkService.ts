import { isZunUri } from '@/services/walletconnect/uri';
import { isLegacyZunUri } from './arc0090/parser';
import { handleArc0090Uri } from './arc0090Links';
import { refuse, refuseAsUnknown } from './linkHost';
import { handleNotificationNavigation, type Tap } from './notificationTaps';
import { handleLegacyZunUri, handleUniversalLink, handleWalletConnectUri } from './otherLinks';
import type { LinkHost } from './types';

/** Completes with true when the link was routed, and otherwise once the user has been told. */
type Handler = (host: LinkHost, link: string) => Promise<boolean>;

const handleZunOrArc0090Uri: Handler = (host, link) =>
  isZunUri(link) && isLegacyZunUri(link)
    ? handleLegacyZunUri(host, link)
    : handleArc0090Uri(host, link);

const handlers = new Map<string, Handler>([
  ['wc', handleWalletConnectUri],
  ['zun', handleZunOrArc0090Uri],
  ['algorand', handleZunOrArc0090Uri],
  ['doveroredu', handleZunOrArc0090Uri],
  ['https', handleUniversalLink],
]);

/** Several times what the largest transaction takes when it is written as a link. */
const LONGEST_LINK = 32_768;

/**
 * The one way from outside the app to its screens: links, scanned texts and taps on notifications. It
 * only opens screens and starts connections; every decision is the user's, on the screen.
 *
 * Links carry keys. Of a link, nothing is logged but a known scheme and its kind.
 */
export class DeepLinkService {
  private static instance?: DeepLinkService;

  private isAppUnlocked = false;
  private pendingNotification?: Tap;
  private pendingLink?: string;
  private connect!: (host: LinkHost) => void;
  /** The scanner may be quicker than the start-up. */
  private readonly host = new Promise<LinkHost>((resolve) => (this.connect = resolve));

  static getInstance(): DeepLinkService {
    return (this.instance ??= new DeepLinkService());
  }

  /** Signer mode never calls it, and so routes nothing. */
  initialize(host: LinkHost): void {
    this.connect(host);
  }

  /** For the links that the platform delivers. While the app is locked, the last one waits. */
  receiveLink(link: string): void {
    if (this.isAppUnlocked) void this.handleUrl(link);
    else this.pendingLink = link;
  }

  receiveTap(tap: Tap): void {
    if (this.isAppUnlocked) void this.routeTap(tap);
    else this.pendingNotification = tap;
  }

  setUnlockState(isUnlocked: boolean): void {
    this.isAppUnlocked = isUnlocked;
    if (isUnlocked) void this.routePending();
  }

  /** What came for one wallet is not for the next. */
  forgetPending(): void {
    this.pendingNotification = undefined;
    this.pendingLink = undefined;
  }

  /** For the scanner, which shows only while the app is unlocked. */
  testDeepLink(link: string): Promise<boolean> {
    return this.handleUrl(link);
  }

  /** Never fails. */
  async handleUrl(link: string): Promise<boolean> {
    const scheme = link.slice(0, Math.max(link.indexOf(':'), 0));
    const handler = link.length > LONGEST_LINK ? undefined : handlers.get(scheme.toLowerCase());
    if (!handler) return refuseAsUnknown();
    console.log(`[DeepLink] Handling a link of the scheme ${scheme}`);
    try {
      return await handler(await this.host, link);
    } catch (error) {
      console.error('Error handling deep link:', error instanceof Error ? error.name : 'unknown');
      return refuse('Invalid Deep Link', 'Failed to process URI');
    }
  }

  private async routePending(): Promise<void> {
    const { pendingNotification: tap, pendingLink: link } = this;
    this.forgetPending();
    if (tap) await this.routeTap(tap);
    if (link !== undefined) await this.handleUrl(link);
  }

  private async routeTap(tap: Tap): Promise<void> {
    try {
      await handleNotificationNavigation(await this.host, tap);
    } catch (error) {
      console.error('[DeepLink] Failed to route a notification:', error);
    }
  }
}
