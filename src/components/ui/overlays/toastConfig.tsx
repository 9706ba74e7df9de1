import { StyleSheet, Text, View } from 'react-native';
import { BaseToast, type ToastConfig, type ToastConfigParams } from 'react-native-toast-message';
import { lightTheme } from '@/theme/theme';
import { Icon, type IconName } from '@/components/ui/Icon';

const accents = { green: '#10B981', red: '#EF4444', blue: '#3B82F6', amber: '#F59E0B' };
// Toasts are white cards in both themes
const { colors, spacing, borderRadius, typography } = lightTheme;

const standard = (accent: string, icon: IconName) =>
  function StandardToast(props: ToastConfigParams<unknown>) {
    return (
      <BaseToast
        {...props}
        style={[styles.card, { borderLeftColor: accent }]}
        contentContainerStyle={styles.texts}
        text1Style={styles.title}
        text2Style={styles.message}
        text1NumberOfLines={2}
        text2NumberOfLines={3}
        touchableContainerProps={{
          // The last toast stays mounted, above the visible area
          focusable: props.isVisible && props.onPress !== undefined,
          accessibilityLiveRegion: 'polite',
        }}
        renderLeadingIcon={() => (
          <View style={styles.icon}>
            <Icon name={icon} size={24} color={accent} />
          </View>
        )}
      />
    );
  };

const walletConnect = (accent: string, icon: IconName) =>
  function WalletConnectToast({
    text1,
    text2,
    props,
  }: ToastConfigParams<{ queueSize?: number } | undefined>) {
    const { queueSize = 0 } = props ?? {};
    return (
      <View style={[styles.card, styles.walletConnectCard, { borderLeftColor: accent }]}>
        <View style={styles.row}>
          <Icon name={icon} size={20} color={accent} />
          <Text style={styles.title}>{text1}</Text>
        </View>
        {text2 ? <Text style={styles.message}>{text2}</Text> : null}
        {queueSize > 0 && (
          <View style={styles.badge}>
            <Icon name="list" size={14} color={accents.blue} />
            <Text style={styles.message}>
              {`${queueSize} more request${queueSize > 1 ? 's' : ''} pending`}
            </Text>
          </View>
        )}
      </View>
    );
  };

export const toastConfig: ToastConfig = {
  success: standard(accents.green, 'checkmark-circle'),
  error: standard(accents.red, 'close-circle'),
  info: standard(accents.blue, 'information-circle'),
  walletConnectSuccess: walletConnect(accents.green, 'checkmark-circle'),
  walletConnectRejected: walletConnect(accents.amber, 'close-circle'),
};

const styles = StyleSheet.create({
  card: {
    width: '90%',
    height: 'auto',
    minHeight: 60,
    paddingVertical: spacing.sm,
    borderLeftWidth: 5,
    borderRadius: borderRadius.md,
    backgroundColor: colors.card,
  },
  walletConnectCard: {
    padding: spacing.md,
    gap: spacing.xs,
    boxShadow: '0 4px 16px rgba(0, 0, 0, 0.12)',
  },
  texts: { paddingHorizontal: spacing.md },
  icon: { justifyContent: 'center', paddingLeft: spacing.md },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  title: { fontSize: typography.bodySmall.fontSize, fontWeight: '700', color: colors.text },
  message: { fontSize: typography.caption.fontSize, color: colors.textSecondary },
  badge: {
    flexDirection: 'row',
    alignSelf: 'flex-start',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.sm,
    paddingVertical: spacing.xs,
    borderRadius: borderRadius.pill,
    backgroundColor: '#EFF6FF',
  },
});
