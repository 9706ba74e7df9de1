import { Text, View } from 'react-native';
import { useTheme } from '@/theme/useTheme';
import { Row, Section } from './Section';

export function Colors() {
  const { theme } = useTheme();
  const { colors, borderRadius, typography, spacing } = theme;
  return (
    <Section title="Colours">
      <Row>
        {Object.entries(colors)
          .filter(([name]) => name !== 'statusBar')
          .map(([name, color]) => (
            <View key={name} style={{ width: 78, gap: spacing.xs }}>
              <View
                style={{
                  height: 32,
                  borderRadius: borderRadius.sm,
                  borderWidth: 1,
                  borderColor: colors.border,
                  backgroundColor: color,
                }}
              />
              <Text numberOfLines={1} style={[typography.caption, { color: colors.textMuted }]}>
                {name}
              </Text>
            </View>
          ))}
      </Row>
    </Section>
  );
}
