import { Text } from 'react-native';
import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { useTheme } from '@/theme/useTheme';
import { Section } from './Section';

export function Cards() {
  const { theme } = useTheme();
  const { colors, typography, borderRadius, spacing } = theme;
  const body = [typography.body, { color: colors.text }];
  const quiet = [typography.bodySmall, { color: colors.textMuted }];
  return (
    <Section title="Cards">
      {(['light', 'medium', 'heavy', 'chromatic'] as const).map((variant) => (
        <GlassCard key={variant} variant={variant}>
          <Text style={body}>{variant}</Text>
          <Text style={quiet}>1,234.567890 ZUN</Text>
        </GlassCard>
      ))}
      <GlassCard onPress={() => {}} padding="lg">
        <Text style={body}>Pressable, large padding</Text>
      </GlassCard>
      <GlassCard borderGlow borderColor={colors.primary}>
        <Text style={body}>With border and glow</Text>
      </GlassCard>
      <GlassCard noHighlight padding="sm">
        <Text style={body}>Without sheen, small padding</Text>
      </GlassCard>
      <BlurredContainer borderRadius={borderRadius.lg} style={{ padding: spacing.md }}>
        <Text style={body}>Blurred container</Text>
      </BlurredContainer>
    </Section>
  );
}
