import { AppState } from 'react-native';
import { getDateFormat } from '@/utils/dateFormat';
import { prepareFormatters } from './prepareFormatters';

const YEAR = 365 * 24 * 3_600_000;

test('after a journey, times are written for the new place', () => {
  let place = -120;
  let known = place;
  // Like Hermes (`DateCache.cpp`), which has looked up the times of the history before
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockImplementation(function (this: Date) {
    if (Math.abs(this.getTime() - Date.now()) > YEAR) known = place;
    return known;
  });
  jest.spyOn(Math, 'random').mockReturnValue(0.1);
  const listen = jest.spyOn(AppState, 'addEventListener');
  prepareFormatters();
  const format = getDateFormat();
  place = 300;
  for (const [, listener] of listen.mock.calls) listener('active');
  expect(getDateFormat()).not.toBe(format);
});
