import { act } from '@testing-library/react-native';
import { Platform } from 'react-native';

import { Fingers, unmountFromPhone, renderOnPhone } from '~/tests/support/phoneRenderer';
import { KeypadArea } from './KeypadArea';
import { PinPad } from './PinPad';

afterEach(() => jest.restoreAllMocks());
beforeEach(() => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
});

// "#" is beside the keys, "+" when fingers come down, "-" when one leaves, "!" when a screen reader presses
test.each([
  ['one finger after the other', '+1 -1 +1 -1 +9 -9', '119'],
  ['the second is down before the first leaves', '+1 +2 -1 -2 +3 -3', '123'],
  ['thumbs that never leave together', '+1 +6 -1 +8 -6 +0 -8 -0', '1680'],
  ['two in one moment', '+37 -3 -7 +5 -5', '375'],
  ['a finger that rests beside the keys', '+# +1 -1 +2 +3 -2 -3 -# +4 -4', '1234'],
  ['one that comes to rest there between two', '+1 +# -1 +2 -2 -# +3 -3', '123'],
  ['a screen reader, and a finger in between', '!4 !4 +5 -5 !6', '4456'],
])('%s', async (_what, steps, digits) => {
  for (const os of ['ios', 'android'] as const) {
    jest.replaceProperty(Platform, 'OS', os);
    let typed = '';
    await renderOnPhone(
      <KeypadArea>
        <PinPad onDigit={(digit) => (typed += digit)} onBackspace={() => {}} />
      </KeypadArea>,
    );
    const fingers = new Fingers(os);
    for (const [kind, ...keys] of steps.split(' ')) {
      await act(async () => {
        if (kind === '+') fingers.down(...keys);
        else if (kind === '-') fingers.up(keys[0]!);
        else fingers.press(keys[0]!);
      });
    }
    expect([os, typed]).toEqual([os, digits]);
    await unmountFromPhone();
  }
});
