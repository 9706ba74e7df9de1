import { wait } from '@/utils/async/wait';
import { isValidAddress } from '@/utils/codecs/address';
import { mayEnter, navigateToRoute } from './doorway';
import type { LinkHost } from './types';

/** What a notification carries comes from outside: a field may be of any type. */
export type Tap = Partial<Record<'type' | 'sender' | 'receiver', unknown>>;

const SHOWN_AT_HOME: unknown[] = ['payment', 'arc200', 'arc72', 'key_registration', 'test'];
/** For the inbox to be there, beneath the chat. */
const INBOX_TIME = 100;

export async function handleNotificationNavigation(host: LinkHost, tap: Tap): Promise<void> {
  if (!(await host.whenReady())) return;
  const { type, sender, receiver } = tap;
  if (type !== 'message') {
    const isAtHome = SHOWN_AT_HOME.includes(type);
    await navigateToRoute(
      host,
      isAtHome ? { tab: 'Home', screen: 'HomeMain' } : { screen: 'Main' },
    );
    return;
  }
  if (typeof sender !== 'string' || !isValidAddress(sender) || !(await mayEnter(host))) return;

  const wallet = await host.readWallet();
  const account = wallet?.accounts.find(({ address }) => address === receiver);
  if (account && account.id !== wallet?.activeAccountId) await host.setActiveAccount(account.id);
  if (!(await navigateToRoute(host, { tab: 'Friends', screen: 'MessagesInbox' }))) return;
  await wait(INBOX_TIME);
  const params = { friendAddress: sender };
  await navigateToRoute(host, { tab: 'Friends', screen: 'Chat', params });
}
