import type { ComponentType } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BaseToast, type ToastConfig, type ToastConfigParams } from 'react-native-toast-message';
import { useLiveRegion } from '@/components/hooks/useLiveRegion';
import { lightTheme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { Icon, type IconName } from '@/components/ui/Icon';

const accents = { green: '#10B981', red: '#EF4444', blue: '#3B82F6', amber: '#F59E0B' };
// Toasts are white cards in both themes
const { colors, spacing, borderRadius, typography } = lightTheme;
const textProps = { maxFontSizeMultiplier: MAX_LABEL_SCALE };

type ToastParams = ToastConfigParams<{ queueSize?: number } | undefined>;

interface CardProps {
  params: ToastParams;
  accent: string;
  icon: IconName;
}

/** The toast library calls these functions itself, so they can't use hooks. */
const toast = (Card: ComponentType<CardProps>, accent: string, icon: IconName) =>
  function Toast(params: ToastParams) {
    return <Card params={params} accent={accent} icon={icon} />;
  };

/** The last toast stays mounted, above the visible area. */
const useToastRegion = ({ isVisible, text1, text2 }: ToastParams) =>
  useLiveRegion(isVisible ? [text1, text2].filter(Boolean).join('. ') : undefined);

function StandardToast({ params, accent, icon }: CardProps) {
  const region = useToastRegion(params);
  return (
    <BaseToast
      {...params}
      style={[styles.card, { borderLeftColor: accent }]}
      contentContainerStyle={styles.texts}
      text1Style={styles.title}
      text2Style={styles.message}
      text1NumberOfLines={2}
      text2NumberOfLines={3}
      text1Props={textProps}
      text2Props={textProps}
      touchableContainerProps={{
        focusable: params.isVisible && params.onPress !== undefined,
        ...region,
      }}
      renderLeadingIcon={() => (
        <View style={styles.icon}>
          <Icon name={icon} size={24} color={accent} />
        </View>
      )}
    />
  );
}

/** Shows the result of a dApp's request. */
function WalletConnectToast({ params, accent, icon }: CardProps) {
  const { text1, text2 } = params;
  const { queueSize = 0 } = params.props ?? {};
  return (
    <View
      {...useToastRegion(params)}
      style={[styles.card, styles.walletConnectCard, { borderLeftColor: accent }]}
    >
      <View style={styles.row}>
        <Icon name={icon} size={20} color={accent} />
        <Text {...textProps} style={styles.title}>
          {text1}
        </Text>
      </View>
      {text2 ? (
        <Text {...textProps} style={styles.message}>
          {text2}
        </Text>
      ) : null}
      {queueSize > 0 && (
        <View style={styles.badge}>
          <Icon name="list" size={14} color={accents.blue} />
          <Text {...textProps} style={styles.message}>
            {`${queueSize} more request${queueSize > 1 ? 's' : ''} pending`}
          </Text>
        </View>
      )}
    </View>
  );
}

export const toastConfig: ToastConfig = {
  success: toast(StandardToast, accents.green, 'checkmark-circle'),
  error: toast(StandardToast, accents.red, 'close-circle'),
  info: toast(StandardToast, accents.blue, 'information-circle'),
  walletConnectSuccess: toast(WalletConnectToast, accents.green, 'checkmark-circle'),
  walletConnectRejected: toast(WalletConnectToast, accents.amber, 'close-circle'),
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
