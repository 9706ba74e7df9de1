import { fund, pay } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { RealtimeService } from './realtimeService';

let mockComeToFront = () => {};
jest.mock('@/platform/runtime/foreground', () => ({
  onForeground: (listener: () => void) => ((mockComeToFront = listener), () => {}),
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

it('hands each event of a watched address to its handlers once, however often it was opened', async () => {
  const heard: string[] = [];
  const connected = new Promise<void>((resolve) =>
    service.setHandlers({ onConnectionChange: (state) => state === 'connected' && resolve() }),
  );
  const message = new Promise((onMessage) => service.setHandlers({ onMessage }));
  service.setHandlers({
    onAnyEvent: ({ event_type }) => heard.push(event_type),
    onZunPayment: ({ amount }) => heard.push(`paid ${amount}`),
  });
  await Promise.all([service.subscribeToAddresses([ann]), service.subscribeToAddresses([ann])]);
  await connected;

  const chain = running.devnet.world.chains.zun;
  fund(chain, ben, 1_000_000n);
  fund(chain, ann, 2_000_000n);
  pay(chain, ann, ben, 0n, { note: 'zun-msg:v2:e30=' });
  expect(await message).toMatchObject({ sender: ann, receiver: ben });
  expect(heard).toEqual(['zun_payment', 'paid 2000000', 'message']);
});

it("is refused a table that is a device's own", async () => {
  const backend = await client();
  const channel = backend
    .channel('spy')
    .on(
      'postgres_changes',
      { event: 'INSERT', schema: 'zunwallet', table: 'push_tokens' },
      () => {},
    );
  expect(await new Promise((status) => channel.subscribe(status))).toBe('CHANNEL_ERROR');
  await backend.removeChannel(channel);
});

it('reopens five times, ever later, and then only when the app comes to the front', async () => {
  const backend = await client();
  const openedAt: number[] = [];
  const failing = {
    on: () => failing,
    subscribe(report: (status: string) => void) {
      openedAt.push(Date.now() / 1000);
      report('CHANNEL_ERROR');
    },
  };
  jest.spyOn(backend, 'channel').mockReturnValue(failing as never);
  jest.spyOn(backend, 'removeChannel').mockResolvedValue('ok');
  jest.useFakeTimers({ now: 0 });

  expect(await service.subscribeToAddresses([ann.slice(1)])).toBe(false);
  await service.subscribeToAddresses([ann]);
  await jest.advanceTimersByTimeAsync(100_000);
  expect(openedAt).toEqual([0, 1, 3, 7, 15, 31]);

  mockComeToFront();
  await jest.advanceTimersByTimeAsync(1_500);
  await service.unsubscribe();
  mockComeToFront();
  await jest.advanceTimersByTimeAsync(100_000);
  expect(openedAt.slice(6)).toEqual([100, 101]);
});
