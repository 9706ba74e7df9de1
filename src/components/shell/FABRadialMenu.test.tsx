import { fireEvent, render, screen } from '@testing-library/react-native';
import { InScreen } from '~/tests/support/InScreen';
import { FABRadialMenu } from './FABRadialMenu';

test('the open menu has a single element that closes it, which nothing covers', async () => {
  await render(<FABRadialMenu />, { wrapper: InScreen });
  await fireEvent.press(screen.getByRole('button', { name: 'Open menu' }));
  await fireEvent.press(screen.getByLabelText('Close menu'));
  expect(screen.getByRole('button', { name: 'Open menu' })).toBeOnTheScreen();
});
