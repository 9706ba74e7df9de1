import { render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { Toggle } from './Toggle';

// React Native gives iPhones another default
test.each([undefined, { margin: 4 }])(
  'its row decides how high a switch lies: %j',
  async (style) => {
    await render(<Toggle value style={style} />, { wrapper: ThemeProvider });
    const { alignSelf } = StyleSheet.flatten(screen.getByRole('switch').props.style);
    expect(alignSelf).toBe('auto');
  },
);
