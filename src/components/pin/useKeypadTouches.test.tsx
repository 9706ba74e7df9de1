import { act } from '@testing-library/react-native';
import { useState } from 'react';
import { Platform } from 'react-native';

import {
  Fingers,
  pressWithScreenReader,
  renderOnPhone,
  unmountFromPhone,
} from '~/tests/support/phoneRenderer';
import { KeypadArea } from './KeypadArea';
import { PinPad } from './PinPad';

afterEach(() => jest.restoreAllMocks());
beforeEach(() => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
});

// A modal takes the touch of every further finger; the lock screen takes none
const places = [
  ['ios', 'lock screen'],
  ['ios', 'modal'],
  ['android', 'lock screen'],
  ['android', 'modal'],
] as const;

// "+" touches keys, "-" releases one, "!" is a press by a screen reader, and "#" is a place beside the keys
test.each([
  ['one finger after another', '+1 -1 +1 -1 +9 -9', '119'],
  ['a second finger before the first is lifted', '+1 +2 -1 -2 +3 -3', '123'],
  ['two thumbs, one of which always touches the screen', '+1 +6 -1 +8 -6 +0 -8 -0', '1680'],
  ['two fingers at the same moment', '+37 -3 -7 +5 -5', '375'],
  ['a finger that rests beside the keys', '+# +1 -1 +2 +3 -2 -3 -# +4 -4', '1234'],
  ['a finger that begins to rest there between two digits', '+1 +# -1 +2 -2 -# +3 -3', '123'],
  ['a screen reader, and a finger in between', '!4 !4 +5 -5 !6', '4456'],
])('%s', async (_what, steps, digits) => {
  for (const [os, place] of places) {
    jest.replaceProperty(Platform, 'OS', os);
    let typed = '';
    await renderOnPhone(
      <KeypadArea onStartShouldSetResponder={() => place === 'modal'}>
        <PinPad onDigit={(digit) => (typed += digit)} onBackspace={() => {}} />
      </KeypadArea>,
    );
    const fingers = new Fingers(os);
    for (const [kind, ...keys] of steps.split(' ')) {
      await act(async () => {
        if (kind === '+') fingers.down(...keys);
        else if (kind === '-') fingers.up(keys[0]!);
        else pressWithScreenReader(keys[0]!);
      });
    }
    expect([os, place, typed]).toEqual([os, place, digits]);
    await unmountFromPhone();
  }
});

test('a keypad that is replaced under the finger takes the next touch', async () => {
  for (const os of ['ios', 'android'] as const) {
    jest.replaceProperty(Platform, 'OS', os);
    let typed = '';
    function Keypads() {
      const [digits, setDigits] = useState('');
      typed = digits;
      return (
        <KeypadArea>
          <PinPad
            key={digits}
            onDigit={(digit) => setDigits(digits + digit)}
            onBackspace={() => {}}
          />
        </KeypadArea>
      );
    }
    await renderOnPhone(<Keypads />);
    const fingers = new Fingers(os);
    for (const digit of '123') {
      await act(async () => fingers.down(digit));
      await act(async () => fingers.up(digit));
    }
    expect([os, typed]).toEqual([os, '123']);
    await unmountFromPhone();
  }
});
