import { fund, pay } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { RealtimeService } from './realtimeService';

let mockForegroundListener = () => {};
jest.mock('@/platform/runtime/foreground', () => ({
  onForeground: (listener: () => void) => ((mockForegroundListener = listener), () => {}),
}));

const { running } = networkOnDevnet();
const [ann, ben] = [person('ann').address, person('ben').address];
const client = async () => (await (await import('@/services/backend/client')).getSupabaseClient())!;

let service: RealtimeService;
beforeEach(async () => {
  service = new (await import('./realtimeService')).RealtimeService();
});
afterEach(async () => {
  jest.useRealTimers();
  await service.cleanup();
  await (await client()).realtime.disconnect();
});

it('calls the handlers once for each event, even after several subscriptions', async () => {
  const events: string[] = [];
  const connected = new Promise<void>((resolve) =>
    service.setHandlers({ onConnectionChange: (state) => state === 'connected' && resolve() }),
  );
  const message = new Promise((onMessage) => service.setHandlers({ onMessage }));
  service.setHandlers({
    onAnyEvent: ({ event_type }) => events.push(event_type),
    onZunPayment: ({ amount }) => events.push(`paid ${amount}`),
  });
  await Promise.all([service.subscribeToAddresses([ann]), service.subscribeToAddresses([ann])]);
  await connected;

  const chain = running.devnet.world.chains.zun;
  fund(chain, ben, 1_000_000n);
  fund(chain, ann, 2_000_000n);
  pay(chain, ann, ben, 0n, { note: 'zun-msg:v2:e30=' });
  expect(await message).toMatchObject({ sender: ann, receiver: ben });
  expect(events).toEqual(['zun_payment', 'paid 2000000', 'message']);
});

it('can’t subscribe to the tables that only their device may read', async () => {
  const backend = await client();
  const channel = backend
    .channel('other')
    .on(
      'postgres_changes',
      { event: 'INSERT', schema: 'zunwallet', table: 'push_tokens' },
      () => {},
    );
  expect(await new Promise((status) => channel.subscribe(status))).toBe('CHANNEL_ERROR');
  await backend.removeChannel(channel);
});

it('reconnects five times with growing delays, and then only when the app returns to the foreground', async () => {
  const backend = await client();
  const openedAt: number[] = [];
  const failingChannel = {
    on: () => failingChannel,
    subscribe(report: (status: string) => void) {
      openedAt.push(Date.now() / 1000);
      report('CHANNEL_ERROR');
    },
  };
  jest.spyOn(backend, 'channel').mockReturnValue(failingChannel as never);
  jest.spyOn(backend, 'removeChannel').mockResolvedValue('ok');
  jest.useFakeTimers({ now: 0 });

  expect(await service.subscribeToAddresses([ann.slice(1)])).toBe(false);
  await service.subscribeToAddresses([ann]);
  await jest.advanceTimersByTimeAsync(100_000);
  expect(openedAt).toEqual([0, 1, 3, 7, 15, 31]);

  mockForegroundListener();
  await jest.advanceTimersByTimeAsync(1_500);
  await service.unsubscribe();
  mockForegroundListener();
  await jest.advanceTimersByTimeAsync(100_000);
  expect(openedAt.slice(6)).toEqual([100, 101]);
});
