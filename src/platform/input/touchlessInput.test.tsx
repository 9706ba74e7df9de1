import { Pressable, TextInput, View } from 'react-native';

import {
  pressWithScreenReader,
  renderOnPhone,
  typeInto,
  unmountFromPhone,
} from '~/tests/support/phoneRenderer';
import { useTouchlessInput } from './touchlessInput';

test.each([
  ['typing in a text field', () => typeInto('Word 1')],
  ['a press by a screen reader', () => pressWithScreenReader('Continue')],
])('notices %s, however deep it is', async (_what, use) => {
  jest.spyOn(console, 'error').mockReturnValue();
  const onInput = jest.fn();
  const Form = () => (
    <View {...useTouchlessInput(onInput)}>
      <View>
        <TextInput accessibilityLabel="Word 1" />
        <Pressable accessibilityLabel="Continue" />
      </View>
    </View>
  );
  await renderOnPhone(<Form />);
  use();
  expect(onInput).toHaveBeenCalledTimes(1);
  await unmountFromPhone();
});
