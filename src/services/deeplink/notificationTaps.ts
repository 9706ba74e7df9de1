import { wait } from '@/utils/async/wait';
import { isValidAddress } from '@/utils/codecs/address';
import { mayEnter, navigateToRoute } from './linkHost';
import type { LinkHost, LinkRoute } from './types';

/** What a notification carries comes from outside: a field may be of any type. */
export type Tap = Partial<Record<'type' | 'sender' | 'receiver', unknown>>;

const SHOWN_AT_HOME: unknown[] = ['payment', 'arc200', 'arc72', 'key_registration', 'test'];
const home: LinkRoute = { tab: 'Home', screen: 'HomeMain' };
/** For the inbox to be there, beneath the chat. */
const INBOX_TIME = 100;

export async function handleNotificationNavigation(host: LinkHost, tap: Tap): Promise<void> {
  if (!(await host.whenReady())) return;
  const { type, sender, receiver } = tap;
  if (type !== 'message') {
    await navigateToRoute(host, SHOWN_AT_HOME.includes(type) ? home : { screen: 'Main' });
    return;
  }
  if (typeof sender !== 'string' || !isValidAddress(sender) || !(await mayEnter(host))) return;

  const wallet = await host.readWallet();
  const account = wallet?.accounts.find(({ address }) => address === receiver);
  // It may have left the wallet since: nobody reads or answers as another one unasked
  if (!account || !host.isMessagingEnabled()) return void (await navigateToRoute(host, home));
  if (account.id !== wallet?.activeAccountId) await host.setActiveAccount(account.id);
  if (!(await navigateToRoute(host, { tab: 'Friends', screen: 'MessagesInbox' }))) return;
  await wait(INBOX_TIME);
  const params = { friendAddress: sender };
  await navigateToRoute(host, { tab: 'Friends', screen: 'Chat', params });
}
