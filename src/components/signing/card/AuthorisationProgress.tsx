import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon, type IconName } from '@/components/ui/Icon';

interface AuthorisationProgressProps {
  /** If missing, a spinner is shown. */
  icon?: IconName;
  title: string;
  message?: string;
  isFailure?: boolean;
  isSuccess?: boolean;
  /** Leaves out the icon and the margins. */
  isDense?: boolean;
  /** Null until a device has been found. */
  device?: { name: string; connected: boolean } | null;
}

export function AuthorisationProgress({
  icon,
  title,
  message,
  isFailure = false,
  isSuccess = false,
  isDense = false,
  device,
}: AuthorisationProgressProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, error, success, warning } = useThemeColors();
  return (
    <View
      style={[styles.content, device !== undefined && styles.stableHeight, isDense && styles.dense]}
    >
      {!icon ? (
        <ActivityIndicator size="large" color={primary} />
      ) : (
        !isDense && (
          <Icon name={icon} size={48} color={isFailure ? error : isSuccess ? success : primary} />
        )
      )}
      <LiveText style={[styles.title, isFailure && styles.failure]}>{title}</LiveText>
      {message && <LiveText style={styles.text}>{message}</LiveText>}
      {device && (
        <View style={styles.device}>
          <Icon name="ellipse" size={8} color={device.connected ? success : warning} />
          <LiveText style={styles.text}>
            {`${device.name} ${device.connected ? 'connected' : 'detected'}`}
          </LiveText>
        </View>
      )}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { alignItems: 'center', gap: spacing.sm, paddingVertical: spacing.md },
    // The height stays the same when a device appears or the text wraps
    stableHeight: { minHeight: 188, justifyContent: 'center' },
    dense: { gap: 0, minHeight: 0, paddingVertical: 0 },
    title: { ...typography.body, fontWeight: '600', textAlign: 'center', color: colors.text },
    failure: { color: colors.error },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    device: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  });
