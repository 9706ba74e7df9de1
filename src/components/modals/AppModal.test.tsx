import { render } from '@testing-library/react-native';
import { useEffect } from 'react';
import type { ModalProps } from 'react-native';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { CardModal } from './CardModal';

const mockOpen = jest.fn();

/** As on Android, it opens another window if the animation changes. */
function MockModal({ animationType, children }: ModalProps) {
  useEffect(() => mockOpen(animationType), [animationType]);
  return children;
}
jest.mock('react-native/Libraries/Modal/Modal', () => ({ __esModule: true, default: MockModal }));

const card = (onRequestClose?: () => void) => (
  <CardModal title="Backup" onRequestClose={onRequestClose}>
    {null}
  </CardModal>
);

test('a card keeps its window, which is not animated, as iOS could not close it at once', async () => {
  const { rerender } = await render(
    card(() => {}),
    { wrapper: ThemeProvider },
  );
  await rerender(card());
  expect(mockOpen.mock.calls).toEqual([[undefined]]);
});
