/*
 * Writes a sample in each text style of the theme, then the body style in three weaker colours.
 * New entries of `theme.typography` appear by themselves, while new colours must be added to the
 * list.
 */
import { Text } from 'react-native';
import { useTheme } from '@/theme/useTheme';
import { Section } from './Section';

export function Typography() {
  const { theme } = useTheme();
  return (
    <Section title="Type">
      {Object.entries(theme.typography).map(([name, style]) => (
        <Text key={name} style={[style, { color: theme.colors.text }]}>
          {name} 0123
        </Text>
      ))}
      {(['textSecondary', 'textMuted', 'placeholder'] as const).map((name) => (
        <Text key={name} style={[theme.typography.body, { color: theme.colors[name] }]}>
          {name}
        </Text>
      ))}
    </Section>
  );
}
