import { TextInput, View } from 'react-native';

import { unmountFromPhone, renderOnPhone, typeInto } from '~/tests/support/phoneRenderer';
import { useTyping } from './typing';

test('notices typing in a deeply nested text field', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const onTyping = jest.fn();
  const Form = () => (
    <View {...useTyping(onTyping)}>
      <View>
        <TextInput accessibilityLabel="Word 1" />
      </View>
    </View>
  );
  await renderOnPhone(<Form />);
  typeInto('Word 1');
  expect(onTyping).toHaveBeenCalledTimes(1);
  await unmountFromPhone();
});
