import { appStorage } from '@/platform/storage/appStorage';
import { updateService } from '@/platform/updates/updateService';
import { crashingStores } from '~/tests/support/crashingStores';

const broken = new Error('The home screen throws');

/** The app starts anew with this update, or with the code it was installed with. */
async function start(id?: string) {
  let trial!: typeof import('./trial');
  await jest.isolateModulesAsync(async () => {
    jest.doMock('@/platform/storage/appStorage', () => ({ appStorage }));
    jest.doMock('@/platform/updates/updateService', () => ({ updateService }));
    trial = await import('./trial');
  });
  jest.spyOn(updateService, 'running').mockReturnValue(id ? { id } : undefined);
  const givenUp = jest.spyOn(updateService, 'giveUp').mockReset();
  trial.watchTrial();
  return { fail: () => trial.endTrialAsFailed(broken), givenUp };
}

beforeEach(() => {
  jest.useFakeTimers();
  crashingStores();
});
afterEach(() => jest.useRealTimers());

test('an update that fails at its first start is given up, but not for ever where it stays', async () => {
  const tries: number[] = [];
  for (let i = 0; i < 4; i += 1) {
    const { fail, givenUp } = await start('new');
    await fail();
    tries.push(givenUp.mock.calls.length);
  }
  expect(tries).toEqual([1, 1, 0, 0]);
  const next = await start('newer');
  await next.fail();
  expect(next.givenUp).toHaveBeenCalledWith(broken);
});

test('neither the installed code nor an update that has run well is given up', async () => {
  const installed = await start();
  await installed.fail();
  expect(installed.givenUp).not.toHaveBeenCalled();

  const good = await start('good');
  await jest.advanceTimersByTimeAsync(60_000);
  await good.fail();
  expect(good.givenUp).not.toHaveBeenCalled();
  const later = await start('good');
  await later.fail();
  expect(later.givenUp).not.toHaveBeenCalled();
});
