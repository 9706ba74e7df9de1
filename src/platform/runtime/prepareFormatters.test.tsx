import { AppState } from 'react-native';
import { getDateFormat } from '@/utils/dateFormat';
import { prepareFormatters } from './prepareFormatters';

const PERIOD = 19 * 24 * 3_600_000;

/** The standard time and the summer time that is added to it, in minutes. */
type Zone = (time: number) => [standard: number, summer: number];

const zones: Record<string, Zone> = {
  Madrid: () => [60, 60],
  Lagos: () => [60, 0],
  'New York': () => [-300, 60],
  Moscow: () => [180, 0],
  Kaliningrad: (time) => (time < Date.UTC(1989) ? [180, 0] : [120, 0]),
};

/**
 * Like Hermes (`DateCache.cpp`): keeps the summer time of the last 32 periods, and one standard time. If that differs when
 * another period is looked up, the next call forgets everything.
 */
function createClock(here: () => Zone) {
  const summers = new Map<number, number>();
  let [standard] = here()(Date.now());
  let isOutdated = false;
  return (time: number): number => {
    if (isOutdated) {
      summers.clear();
      [standard] = here()(Date.now());
      isOutdated = false;
    }
    const period = Math.floor(time / PERIOD);
    let summer = summers.get(period);
    if (summer === undefined) {
      const [found, added] = here()(time);
      isOutdated = found !== standard;
      summer = added;
    }
    summers.delete(period);
    summers.set(period, summer);
    if (summers.size > 32) summers.delete([...summers.keys()][0]!);
    return -standard - summer;
  };
}

test.each([
  ['Madrid', 'New York'],
  ['Madrid', 'Lagos'],
  ['Moscow', 'Kaliningrad'],
])('after a journey from %s to %s, times are written for the new place', (home, goal) => {
  let place = home;
  const offsetAt = createClock(() => zones[place]!);
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockImplementation(function (this: Date) {
    return offsetAt(this.getTime());
  });
  const listen = jest.spyOn(AppState, 'addEventListener');
  prepareFormatters();
  const format = getDateFormat();
  place = goal;
  expect(getDateFormat()).toBe(format);
  for (const [, listener] of listen.mock.calls) listener('active');
  expect(getDateFormat()).not.toBe(format);
});
