import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { act, render, screen } from '@testing-library/react-native';
import { type ReactNode, useLayoutEffect } from 'react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { Sheet } from './Sheet';

let mockOnClose: () => void;
jest.mock('@gorhom/bottom-sheet/lib/commonjs/components/bottomSheet', () => ({
  __esModule: true,
  default({ children, onClose }: { children: ReactNode; onClose: () => void }) {
    mockOnClose = onClose;
    return children;
  },
}));

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

function Balance({ amount }: { amount: number }) {
  useLayoutEffect(() => {
    if (amount === 2) mockOnClose();
  }, [amount]);
  return <Text>{`${amount} ZUN`}</Text>;
}

const app = (amount: number) => (
  <SafeAreaProvider initialMetrics={metrics}>
    <BottomSheetModalProvider>
      <Sheet isVisible={amount < 2} onClose={() => {}}>
        <Balance amount={amount} />
      </Sheet>
    </BottomSheetModalProvider>
  </SafeAreaProvider>
);

test('a sheet whose content changes at the moment it has closed does not open again', async () => {
  const { rerender } = await render(app(0));
  await act(() => new Promise((resolve) => requestAnimationFrame(resolve)));
  await rerender(app(1));
  expect(screen.getByText('1 ZUN')).toBeTruthy();
  await rerender(app(2));
  expect(screen.queryByText(/ZUN/)).toBeNull();
});
