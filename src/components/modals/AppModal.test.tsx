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

test('a card that closes by itself is not animated, as iOS can only dismiss it once it has appeared', async () => {
  await render(card(), { wrapper: ThemeProvider });
  expect(mockOpen.mock.calls).toEqual([['none']]);
});

test("a card keeps its window while it can't be closed", async () => {
  mockOpen.mockClear();
  const { rerender } = await render(
    card(() => {}),
    { wrapper: ThemeProvider },
  );
  await rerender(card());
  expect(mockOpen.mock.calls).toEqual([['fade']]);
});
