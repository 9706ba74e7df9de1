import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { useTheme } from '@/theme/useTheme';

/** The last net: a failure while drawing anything below shows this instead of a blank screen. */
export class ErrorBoundary extends Component<{ children: ReactNode }, { error?: unknown }> {
  override state: { error?: unknown; hasError?: boolean } = {};

  static getDerivedStateFromError(error: unknown) {
    return { hasError: true, error };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    console.error('ErrorBoundary caught an error:', error);
    console.error('Error info:', info.componentStack);
  }

  override render() {
    return this.state.hasError ? <Failure error={this.state.error} /> : this.props.children;
  }
}

function Failure({ error }: { error: unknown }) {
  const { theme } = useTheme();
  const { colors, spacing, typography } = theme;
  const { message, stack } = error instanceof Error ? error : new Error(String(error ?? ''));
  return (
    <ScrollView
      style={{ backgroundColor: colors.background }}
      contentContainerStyle={[styles.column, { padding: spacing.lg, gap: spacing.md }]}
    >
      <Text
        accessibilityRole="header"
        style={[typography.heading2 as object, { color: colors.text }]}
      >
        Something went wrong
      </Text>
      <Text style={[typography.body as object, styles.centred, { color: colors.error }]}>
        {message || 'Unknown error'}
      </Text>
      <Text style={[typography.mono as object, { color: colors.textMuted }]}>{stack ?? ''}</Text>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  column: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
