import { render, screen } from '@testing-library/react-native';
import { Dimensions, StyleSheet } from 'react-native';
import { largestFittingSize } from '@/theme/fittingSize';
import { BigAmount, HORIZONTAL_PADDING } from './BigAmount';

test('with large text, a long amount is not larger than a shorter one', async () => {
  const window = { width: 320, height: 568, scale: 2, fontScale: 1.3 };
  Dimensions.set({ window, screen: window });
  const texts = [
    '5 ZUN',
    'All your ZUN',
    'Control of the account',
    '123456.123456789012345678 DUST',
  ];
  await render(
    <>
      {texts.map((text) => (
        <BigAmount key={text} text={text} />
      ))}
    </>,
  );
  const sizes = texts.map(
    (text) => StyleSheet.flatten(screen.getByText(text).props.style).fontSize,
  );
  expect(sizes).toEqual([...sizes].sort((a, b) => b - a));
});

test('with the largest text of an iPhone, no line ends within a number', async () => {
  const window = { width: 390, height: 844, scale: 3, fontScale: 3.57 };
  Dimensions.set({ window, screen: window });
  await render(<BigAmount text="1,234,567.890123 ZUN" />);
  const { style, maxFontSizeMultiplier } = screen.getByText(/ZUN/).props;
  const size =
    StyleSheet.flatten(style).fontSize * Math.min(3.57, maxFontSizeMultiplier ?? Infinity);
  expect(largestFittingSize('1,234,567.890123', [size], 390 - HORIZONTAL_PADDING)).toBe(size);
});
