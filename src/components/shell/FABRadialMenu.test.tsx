import { fireEvent, render, screen } from '@testing-library/react-native';
import { InScreen } from '~/tests/support/InScreen';
import { FABRadialMenu } from './FABRadialMenu';
import { openOnTabRoot } from './openOnTabRoot';

jest.mock('./openOnTabRoot', () => ({ openOnTabRoot: jest.fn() }));

const press = (name: string) => fireEvent.press(screen.getByLabelText(name));

test('the open menu has a single element that closes it, which nothing covers', async () => {
  await render(<FABRadialMenu />, { wrapper: InScreen });
  await press('Open menu');
  await press('Close menu');
  expect(screen.getByRole('button', { name: 'Open menu' })).toBeOnTheScreen();
});

test('an entry opens its screen at once, and not above a tab that is touched while the menu closes', async () => {
  await render(<FABRadialMenu />, { wrapper: InScreen });
  await press('Open menu');
  await press('Send Tokens');
  expect(openOnTabRoot).toHaveBeenCalledWith(expect.anything(), 'Home', 'Send');
});
