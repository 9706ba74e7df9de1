import { StyleSheet, Text, View } from 'react-native';
import { useAuth } from '@/stores/auth/AuthProvider';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { GlassButton } from '@/components/ui/buttons/GlassButton';

/** Shown instead of the lock screen while it can't be read whether a PIN is set. The `AuthSession` retries by itself. */
export function StorageUnreadable() {
  const { recheckAuthState } = useAuth();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.screen}>
      <Text accessibilityRole="header" style={styles.title}>
        Your wallet stays locked
      </Text>
      <Text style={styles.text}>
        This device’s secure storage cannot be read at the moment. Nothing has been changed or
        deleted, and the app keeps trying.
      </Text>
      <GlassButton label="Try Again" onPress={recheckAuthState} />
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    screen: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.md,
      padding: spacing.xl,
      backgroundColor: colors.background,
    },
    title: { ...typography.heading2, color: colors.text, textAlign: 'center' },
    text: { ...typography.body, color: colors.textSecondary, textAlign: 'center' },
  });
