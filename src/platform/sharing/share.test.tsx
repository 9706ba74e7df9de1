import { Share } from 'react-native';
import { isAccidentalTouch } from '@/platform/input/ignoreFirstTouches';
import { share } from './share';

test('a double tap opens one share sheet', () => {
  const open = jest.spyOn(Share, 'share').mockReturnValue(new Promise(() => {}));
  for (const timestamp of [0, 100]) {
    const nativeEvent = { pageX: 100, pageY: 600, timestamp };
    if (!isAccidentalTouch({ nativeEvent } as never)) void share('Address', 'SGSD');
  }
  expect(open).toHaveBeenCalledTimes(1);
});
