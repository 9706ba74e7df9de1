/*
 * Checks how `Sheet` reacts if it is hidden before the library reports it as open. A mock replaces
 * the library's modal, records its calls and exposes the props it was given.
 */
import type { BottomSheetModalProps } from '@gorhom/bottom-sheet';
import { act, render } from '@testing-library/react-native';
import type { RefObject } from 'react';

import { Sheet } from './Sheet';

const mockModal = { present: jest.fn(), dismiss: jest.fn(), props: {} as BottomSheetModalProps };
jest.mock('@gorhom/bottom-sheet', () => ({
  BottomSheetModal(props: BottomSheetModalProps & { ref: RefObject<unknown> }) {
    // Set during render, so the ref is filled before the effects of `Sheet` use it.
    props.ref.current = Object.assign(mockModal, { props });
    return null;
  },
}));
jest.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0 }) }));

const sheet = (isVisible: boolean) => (
  <Sheet isVisible={isVisible} onClose={() => {}}>
    {null}
  </Sheet>
);

test.each([
  [true, 0],
  [false, 1],
])(
  'a sheet that finishes opening while isVisible is %s is dismissed %i times',
  async (isVisible, times) => {
    const { rerender } = await render(sheet(true));
    // Taken before the second render: even this earlier handler must see the new `isVisible`.
    const { onChange } = mockModal.props;
    await rerender(sheet(isVisible));
    // Hiding the sheet may already have dismissed it. Only calls caused by `onChange` should
    // count.
    mockModal.dismiss.mockClear();
    await act(async () => onChange!(0, 100, 0));
    expect(mockModal.dismiss).toHaveBeenCalledTimes(times);
  },
);
