import { untypedStorage } from '~/tests/support/untypedStorage';
import { render, screen, userEvent } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { useTheme } from '@/theme/useTheme';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from './GlassCard';
import { GlassInput, type GlassInputProps } from '@/components/ui/inputs/GlassInput';

const user = userEvent.setup();
const show = (element: React.ReactElement) => render(element, { wrapper: ThemeProvider });

test.each([
  ['ready', 1, {}],
  ['loading', 0, { loading: true }],
  ['disabled', 0, { disabled: true }],
])('a %s button keeps its name and passes on %d presses', async (_, presses, state) => {
  const onPress = jest.fn();
  await show(<GlassButton label="Send" onPress={onPress} {...state} />);
  await user.press(screen.getByRole('button', { name: 'Send' }));
  expect(onPress).toHaveBeenCalledTimes(presses);
});

test('a busy button says what it does, if its label does', async () => {
  await show(
    <>
      <GlassButton loading label="Sending..." onPress={() => {}} />
      <GlassButton loading label="Connect" onPress={() => {}} />
    </>,
  );
  expect(screen.getByText('Sending...')).toBeVisible();
  expect(screen.getByText('Connect')).not.toBeVisible();
});

test('a card is a button only when it can be pressed', async () => {
  const onPress = jest.fn();
  await show(
    <>
      <GlassCard>
        <Text>Balance</Text>
      </GlassCard>
      <GlassCard onPress={onPress}>
        <Text>History</Text>
      </GlassCard>
    </>,
  );
  expect(screen.getAllByRole('button')).toHaveLength(1);
  await user.press(screen.getByRole('button', { name: 'History' }));
  expect(onPress).toHaveBeenCalled();
});

describe('a text field', () => {
  function Field(props: GlassInputProps) {
    const [value, setValue] = useState('');
    return <GlassInput label="Amount" {...props} value={value} onChangeText={setValue} />;
  }

  test('is found by its label and can be cleared', async () => {
    await show(<Field clearButton />);
    expect(screen.queryByRole('button', { name: 'Clear text' })).toBeNull();
    await user.type(screen.getByLabelText('Amount'), '12');
    await user.press(screen.getByRole('button', { name: 'Clear text' }));
    expect(screen.getByLabelText('Amount')).toHaveDisplayValue('');
    expect(screen.queryByRole('button', { name: 'Clear text' })).toBeNull();
  });

  test('shows the error in place of the hint', async () => {
    const texts = { helperText: 'Up to 10', errorMessage: 'Too much' };
    await show(<Field {...texts} />);
    expect(screen.getByText('Up to 10')).toBeOnTheScreen();
    await screen.rerender(<Field {...texts} error />);
    expect(screen.getByText('Too much')).toBeOnTheScreen();
    expect(screen.queryByText('Up to 10')).toBeNull();
  });
});

test('the stored theme is shown, and a change reaches every reader', async () => {
  await untypedStorage.setItem('@zun_wallet_theme_mode', 'dark');
  function Reader() {
    const { isDark, setThemeMode } = useTheme();
    return (
      <GlassButton label={isDark ? 'dark' : 'light'} onPress={() => void setThemeMode('light')} />
    );
  }
  await show(<Reader />);
  await user.press(await screen.findByRole('button', { name: 'dark' }));
  expect(await screen.findByRole('button', { name: 'light' })).toBeOnTheScreen();
});
