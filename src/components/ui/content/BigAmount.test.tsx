import { render, screen } from '@testing-library/react-native';
import { Dimensions, StyleSheet } from 'react-native';
import { BigAmount } from './BigAmount';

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
