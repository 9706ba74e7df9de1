import { render, screen } from '@testing-library/react-native';
import { Dimensions, StyleSheet } from 'react-native';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { ButtonRow } from './ButtonRow';
import { GlassButton } from './GlassButton';

const show = (element: React.ReactElement) => render(element, { wrapper: ThemeProvider });
const setWindow = (width: number, fontScale: number) => {
  const window = { width, height: 800, scale: 2, fontScale };
  Dimensions.set({ window, screen: window });
};

test.each([
  ['Cancel', 'Confirm & Send', 'row'],
  ['Send', 'Authentication', 'row'], // the last one becomes wider
  ['Authentication', 'Send', 'column'],
  ['Cancel', 'Create a new account with a phrase', 'column'],
])('"%s" and "%s" on a small phone with large text: %s', async (one, other, direction) => {
  setWindow(320, 1.3);
  await show(
    <ButtonRow>
      <GlassButton size="lg" label={one} onPress={() => {}} fullWidth />
      <GlassButton size="lg" label={other} onPress={() => {}} fullWidth />
    </ButtonRow>,
  );
  const row = screen.root!;
  expect(StyleSheet.flatten(row.props.style).flexDirection).toBe(direction);
});

test.each([
  [390, 1.15, true],
  [320, 1.3, false],
])('icons at a width of %d and a text size of %d: %s', async (width, fontScale, hasIcons) => {
  setWindow(width, fontScale);
  await show(
    <ButtonRow>
      {['Send', 'Receive', 'History'].map((label) => (
        <GlassButton
          key={label}
          icon="time-outline"
          label={label}
          labelStyle={{ fontSize: 14 }}
          onPress={() => {}}
          fullWidth
        />
      ))}
    </ButtonRow>,
  );
  const texts = screen.root!.queryAll(({ type }) => type === 'Text');
  expect(texts).toHaveLength(hasIcons ? 6 : 3);
});
