import { arc0090Schemes } from './arc0090/types';
import { handleArc0090Uri } from './arc0090Links';
import { refuse, refuseAsUnknown } from './linkHost';
import { handleNotificationNavigation, type Tap } from './notificationTaps';
import { handleLegacyZunUri, handleUniversalLink, handleWalletConnectUri } from './otherLinks';
import type { LinkHost, ScanningForm } from './types';

/** Resolves to true if the link has opened a screen or a connection, and to false after an error was shown. */
type Handler = (host: LinkHost, link: string) => Promise<boolean>;

const handleZunOrArc0090Uri: Handler = (host, link) =>
  handleLegacyZunUri(host, link) ?? handleArc0090Uri(host, link);

const handlers = new Map<string, Handler>([
  ['wc', handleWalletConnectUri],
  ['https', handleUniversalLink],
  ...arc0090Schemes.map((scheme): [string, Handler] => [scheme, handleZunOrArc0090Uri]),
]);

/** Several times the length of a link with the largest possible transaction. */
const MAX_LINK_LENGTH = 32_768;

/**
 * Handles everything that opens a screen from outside the app: links, scanned QR codes and taps on notifications. It
 * only opens screens and starts connections, and the user then decides there.
 *
 * Links can contain keys, so only their known scheme and type are logged.
 */
export class DeepLinkService {
  private static instance?: DeepLinkService;

  private isAppUnlocked = false;
  private pendingNotification?: Tap;
  private pendingLink?: string;
  private resolveHost!: (host: LinkHost) => void;
  /** A promise, as a code may be scanned before the app has finished starting. */
  private readonly host = new Promise<LinkHost>((resolve) => (this.resolveHost = resolve));

  static getInstance(): DeepLinkService {
    return (this.instance ??= new DeepLinkService());
  }

  /** Not called in signer mode, so links do nothing there. */
  initialize(host: LinkHost): void {
    this.resolveHost(host);
  }

  /** For links from the operating system. While the app is locked, the latest one is kept for later. */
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

  /** Called when the wallet is replaced, as pending links and taps were for the old one. */
  forgetPending(): void {
    this.pendingNotification = undefined;
    this.pendingLink = undefined;
  }

  /** For the scanner, which can only be open while the app is unlocked. */
  testDeepLink(link: string, form?: ScanningForm): Promise<boolean> {
    return this.handleUrl(link, form);
  }

  /** Never rejects. */
  async handleUrl(link: string, form?: ScanningForm): Promise<boolean> {
    const scheme = link.slice(0, Math.max(link.indexOf(':'), 0));
    const handler = link.length > MAX_LINK_LENGTH ? undefined : handlers.get(scheme.toLowerCase());
    if (!handler) return refuseAsUnknown();
    console.log(`[DeepLink] Handling a link of the scheme ${scheme}`);
    try {
      return await handler({ ...(await this.host), form }, link);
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
