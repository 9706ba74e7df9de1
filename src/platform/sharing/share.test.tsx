import { Share } from 'react-native';
import { files } from '@/platform/files/files';
import { isAccidentalTouch } from '@/platform/input/ignoreFirstTouches';
import { share } from './share';

test.each<[string, number, () => Promise<unknown>]>([
  ['an address', 100, () => share('Address', 'SGSD')],
  ['a file', 600, () => files.share('file:///a', 'Backup')],
])('a double tap opens one share sheet for %s', (_, pageY, shareIt) => {
  const open = jest.spyOn(Share, 'share').mockReset();
  open.mockReturnValue(new Promise(() => {}));
  for (const timestamp of [0, 100]) {
    const nativeEvent = { pageX: 100, pageY, timestamp };
    if (!isAccidentalTouch({ nativeEvent } as never)) void shareIt();
  }
  expect(open).toHaveBeenCalledTimes(1);
});
