import { wait } from '@/utils/async/wait';
import { isValidAddress } from '@/utils/codecs/address';
import { ensureWalletReady, navigateToRoute } from './linkHost';
import type { LinkHost, LinkRoute } from './types';

/** The data of a tapped notification. It comes from outside the app, so a field can have any type. */
export type Tap = Partial<Record<'type' | 'sender' | 'receiver', unknown>>;

const SHOWN_AT_HOME: unknown[] = ['payment', 'arc200', 'arc72', 'key_registration', 'test'];
const home: LinkRoute = { tab: 'Home', screen: 'HomeMain' };
/** Opens the chat after the inbox, so that the back button leads there. */
const INBOX_DELAY_MS = 100;

export async function handleNotificationNavigation(host: LinkHost, tap: Tap): Promise<void> {
  if (!(await host.whenReady())) return;
  const { type, sender, receiver } = tap;
  if (type !== 'message') {
    await navigateToRoute(host, SHOWN_AT_HOME.includes(type) ? home : { screen: 'Main' });
    return;
  }
  if (typeof sender !== 'string' || !isValidAddress(sender) || !(await ensureWalletReady(host)))
    return;

  const wallet = await host.readWallet();
  const account = wallet?.accounts.find(({ address }) => address === receiver);
  // If the receiving account was removed, don't open the chat with another account
  if (!account || !host.isMessagingEnabled()) return void (await navigateToRoute(host, home));
  if (account.id !== wallet?.activeAccountId) await host.setActiveAccount(account.id);
  if (!(await navigateToRoute(host, { tab: 'Friends', screen: 'MessagesInbox' }))) return;
  await wait(INBOX_DELAY_MS);
  const params = { friendAddress: sender };
  await navigateToRoute(host, { tab: 'Friends', screen: 'Chat', params });
}
