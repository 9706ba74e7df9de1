import { render, screen } from '@testing-library/react-native';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { RecipientStatus } from './RecipientStatus';

test('says that a name does not exist only when the user has finished typing', async () => {
  const recipient = {
    text: 'carol.z',
    error: 'Name not found',
    isResolving: false,
    tryAgain() {},
  };
  const status = (isEditing: boolean) => (
    <RecipientStatus recipient={recipient} isSearching={false} isEditing={isEditing} />
  );
  const { rerender } = await render(status(true), { wrapper: ThemeProvider });
  expect(screen.queryByText('Name not found')).toBeNull();
  await rerender(status(false));
  expect(screen.getByText('Name not found')).toBeVisible();
});
