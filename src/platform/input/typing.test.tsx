import { TextInput, View } from 'react-native';

import { clearPhone, showOnPhone, typeInto } from '~/tests/support/phoneRenderer';
import { useTyping } from './typing';

test('whoever types in a field deep inside is heard', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const onTyping = jest.fn();
  const Around = () => (
    <View {...useTyping(onTyping)}>
      <View>
        <TextInput accessibilityLabel="Word 1" />
      </View>
    </View>
  );
  await showOnPhone(<Around />);
  typeInto('Word 1');
  expect(onTyping).toHaveBeenCalledTimes(1);
  await clearPhone();
});
