import { render, screen } from '@testing-library/react-native';
import { useEffect } from 'react';
import { type ModalProps, Text } from 'react-native';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { CardModal } from './CardModal';

const mockStay = jest.fn();

/** As on an iPhone, it stays on the screen if it is dismissed while it is still appearing. */
function MockModal({ animationType, children }: ModalProps) {
  const isAnimated = animationType !== 'none';
  useEffect(() => (isAnimated ? mockStay : undefined), [isAnimated]);
  return children;
}
jest.mock('react-native/Libraries/Modal/Modal', () => ({ __esModule: true, default: MockModal }));

test('a card that closes by itself can do so at once', async () => {
  const { unmount } = await render(
    <CardModal title="Creating Backup">
      <Text>Encrypting</Text>
    </CardModal>,
    { wrapper: ThemeProvider },
  );
  expect(screen.getByText('Encrypting')).toBeOnTheScreen();
  await unmount();
  expect(mockStay).not.toHaveBeenCalled();
});
