import { Switch, type SwitchProps } from 'react-native';
import { useTheme } from '@/theme/useTheme';

/** The platform's switch in the theme's colours. */
export function Toggle({ style, ...props }: SwitchProps) {
  const { primary, unfilled } = useTheme().theme.colors;
  const webOnly = { activeThumbColor: '#FFFFFF' }; // in a browser the thumb has another colour while on
  return (
    <Switch
      trackColor={{ true: primary, false: unfilled }}
      thumbColor="#FFFFFF"
      // On iPhones, React Native puts a switch at the top of its row otherwise
      style={[{ alignSelf: 'auto' }, style]}
      {...webOnly}
      {...props}
    />
  );
}
