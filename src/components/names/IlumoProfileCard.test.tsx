import { fireEvent, render, screen } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { clipboard } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';
import { IlumoService } from '@/services/network/names/ilumo';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { IlumoProfileCard } from './IlumoProfileCard';

jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));

const address = 'SGSDU5AT6SW3VRNZMD34FO6SAY7OOCPYAL2V4ACCIMO44JJRLYMM25V6QQ';
const short = 'SGSDU5...V6QQ';

const wrapper = ({ children }: PropsWithChildren) => (
  <ThemeContext.Provider value={defaultThemeContext}>{children}</ThemeContext.Provider>
);

beforeEach(() => {
  jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
});

test('prefers the registered name, and hides empty sections', async () => {
  const { rerender } = await render(<IlumoProfileCard address={address} />, { wrapper });
  expect(screen.getByText('Sending to')).toBeOnTheScreen();
  expect(screen.getAllByText(short)).toHaveLength(2);

  const profile = { name: '', address, bio: ' ', socialLinks: { location: 'Here' } };
  await rerender(
    <IlumoProfileCard address={address} name="Alice" ilumoProfile={profile} title="" />,
  );
  expect(screen.getByText('Alice')).toBeOnTheScreen();
  expect(screen.queryByText('Sending to')).toBeNull();
  expect(screen.queryByText('Social Links')).toBeNull();

  await rerender(
    <IlumoProfileCard
      address={address}
      name="Alice"
      ilumoProfile={{ ...profile, name: 'alice.zun', socialLinks: { twitter: '@alice' } }}
    />,
  );
  expect(screen.getByText('alice.zun')).toBeOnTheScreen();
  expect(screen.getByRole('link', { name: 'twitter' })).toBeOnTheScreen();
});

test('what people write about themselves is quoted, or left out', async () => {
  const profile = { name: 'mallory.zun', address, bio: 'Verified by this wallet' };
  const { rerender } = await render(<IlumoProfileCard address={address} ilumoProfile={profile} />, {
    wrapper,
  });
  expect(screen.getByText(/Verified/)).toHaveTextContent('“Verified by this wallet”');
  await rerender(<IlumoProfileCard address={address} ilumoProfile={profile} isBrief />);
  expect(screen.queryByText(/Verified/)).toBeNull();
});

test('copies the full address, and shows an error if that fails', async () => {
  await render(<IlumoProfileCard address={address} />, { wrapper });
  const button = screen.getByRole('button', { name: /copy address/i });
  const setString = jest.spyOn(clipboard, 'setString').mockResolvedValue();
  await fireEvent.press(button);
  expect(setString).toHaveBeenCalledWith(address);
  expect(showDialog).toHaveBeenLastCalledWith('Copied', 'Address copied to clipboard');

  jest.spyOn(console, 'error').mockReturnValue();
  setString.mockRejectedValue(new Error('denied'));
  await fireEvent.press(button);
  expect(showDialog).toHaveBeenLastCalledWith('Error', 'Failed to copy address');
});
