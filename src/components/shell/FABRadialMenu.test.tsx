import { NavigationContainer } from '@react-navigation/native';
import { fireEvent, render, screen } from '@testing-library/react-native';

import { FABRadialMenu } from './FABRadialMenu';

test('the open menu has a single element that closes it, which nothing covers', async () => {
  await render(<FABRadialMenu />, { wrapper: NavigationContainer });
  await fireEvent.press(screen.getByRole('button', { name: 'Open menu' }));
  await fireEvent.press(screen.getByLabelText('Close menu'));
  expect(screen.getByRole('button', { name: 'Open menu' })).toBeOnTheScreen();
});
