import { fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet, Text, TextInput, type ViewStyle } from 'react-native';
import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import { getAnimatedStyle } from 'react-native-reanimated';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { Form } from './Form';

const TAB_BAR = 110;
const BUTTON = 130;
const metrics = {
  frame: { x: 0, y: 0, width: 360, height: 640 },
  insets: { top: 24, left: 0, right: 0, bottom: 48 },
};

// The types for browsers lack the parameter
const styleOf = getAnimatedStyle as unknown as (view: unknown) => {
  transform: [{ translateY: number }];
};

const parentWith = (prop: string, element: ReturnType<typeof screen.getByText>) => {
  let view = element.parent!;
  while (!(prop in view.props)) view = view.parent!;
  return view;
};

/** Distances from the bottom of the window while a keyboard of this height is open. */
async function openKeyboard(keyboard: number, tabBar?: number) {
  const height = { get: () => -keyboard };
  jest.mocked(useReanimatedKeyboardAnimation).mockReturnValue({ height } as never);
  await render(
    <SafeAreaProvider initialMetrics={metrics}>
      <ThemeProvider>
        <TabBarHeight value={tabBar}>
          <Form button={<Text>Send</Text>}>
            <TextInput aria-label="Amount" />
          </Form>
        </TabBarHeight>
      </ThemeProvider>
    </SafeAreaProvider>,
  );
  const footer = parentWith('onLayout', screen.getByText('Send'));
  const { paddingBottom } = StyleSheet.flatten<ViewStyle>(
    (footer.children.at(-1) as typeof footer).props.style,
  ) as { paddingBottom: number };
  const layout = { height: BUTTON + paddingBottom };
  await fireEvent(footer, 'layout', { nativeEvent: { layout } });
  const { transform } = styleOf(footer);
  const { bottomOffset } = parentWith('bottomOffset', screen.getByLabelText('Amount')).props;
  const movedBy = -transform[0].translateY;
  return {
    movedBy,
    button: (tabBar ?? 0) + paddingBottom + movedBy,
    field: keyboard + (bottomOffset as number),
  };
}

test.each([
  ['in a tab', TAB_BAR],
  ['outside the tabs', undefined],
])('%s, the keyboard covers neither the button nor the field above it', async (_, tabBar) => {
  const { button, field } = await openKeyboard(300, tabBar);
  expect(button).toBeGreaterThanOrEqual(300);
  expect(field).toBeGreaterThanOrEqual(button + BUTTON);
});

test('the low bar of a hardware keyboard does not move the button', async () => {
  expect((await openKeyboard(55, TAB_BAR)).movedBy).toBeCloseTo(0);
});
