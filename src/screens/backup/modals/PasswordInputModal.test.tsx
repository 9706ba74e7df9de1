import { fireEvent, render, screen } from '@testing-library/react-native';
import { type ScrollViewProps, StyleSheet } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { PasswordInputModal } from './PasswordInputModal';

const onConfirm = jest.fn();
const modal = (visible = true) => (
  <PasswordInputModal visible={visible} mode="create" onCancel={() => {}} onConfirm={onConfirm} />
);

test('accepts a new password only if it is long enough and entered twice, and clears it when closed', async () => {
  const { rerender } = await render(modal());
  const submit = async (password: string, confirmation: string) => {
    await fireEvent.changeText(screen.getByLabelText('Password'), password);
    await fireEvent.changeText(screen.getByLabelText('Confirm password'), confirmation);
    await fireEvent(screen.getByLabelText('Confirm password'), 'submitEditing');
  };
  await submit('aA1!aA1', 'aA1!aA1');
  expect(screen.getByText('Password must be at least 8 characters')).toBeOnTheScreen();
  await submit('correct horse', '');
  await submit('correct horse', 'correct horse ');
  expect(screen.getByText('Passwords do not match')).toBeOnTheScreen();
  await submit('correct horse', 'correct horse');
  expect(onConfirm.mock.calls).toEqual([['correct horse']]);

  await rerender(modal(false));
  await rerender(modal());
  expect(screen.getByLabelText('Password')).toHaveDisplayValue('');
});

test('the card stays between the clock and the buttons of Android, and the keyboard leaves room for its own', async () => {
  await render(
    <SafeAreaInsetsContext value={{ top: 24, right: 0, bottom: 48, left: 0 }}>
      {modal()}
    </SafeAreaInsetsContext>,
  );
  let view = screen.getByLabelText('Confirm password').parent;
  while (view && view.type !== 'RCTScrollView') view = view.parent;
  const { bottomOffset } = view!.props as ScrollViewProps & { bottomOffset: number };
  expect(bottomOffset).toBeGreaterThanOrEqual(130);
  expect(StyleSheet.flatten(view!.parent!.props.style)).toMatchObject({
    paddingTop: 24,
    paddingBottom: 48,
  });
});
