import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Icon } from '@/components/ui/Icon';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { Form } from '@/components/shell/Form';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { AddressInput } from './AddressInput';
import { useBackToSettings } from '@/screens/onboarding/useBackToSettings';
import { useWatchAccount } from './useWatchAccount';

/** Adds an account to watch, by its address and without its key. */
export function AddWatchAccountScreen() {
  const navigation = useNavigation();
  const { params } = useRoute<RouteProp<RouteParamList, 'AddWatchAccount'>>();
  const styles = useThemedStyles(createStyles);
  const form = useWatchAccount(params?.isOnboarding === true);
  useBackToSettings();

  return (
    <Screen>
      <UniversalHeader
        title="Add Watch Account"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <Form
        contentContainerStyle={styles.content}
        button={
          <GlassButton
            label="Add Watch Account"
            icon="eye-outline"
            size="lg"
            fullWidth
            disabled={!form.isValid}
            loading={form.isBusy}
            onPress={form.add}
          />
        }
      >
        <WatchOnlyCard />
        <AddressInput
          value={form.text}
          isValid={form.isValid}
          onChangeText={form.setText}
          onPaste={form.paste}
        />
        <GlassInput
          label="Account Label (Optional)"
          placeholder="e.g., Trading Account, Cold Storage"
          maxLength={50}
          value={form.label}
          onChangeText={form.setLabel}
        />
        <GlassInput
          label="Notes (Optional)"
          placeholder="Add any notes about this account..."
          multiline
          maxLength={200}
          value={form.notes}
          onChangeText={form.setNotes}
          inputStyle={styles.notes}
        />
      </Form>
    </Screen>
  );
}

function WatchOnlyCard() {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <View style={styles.card}>
      <Icon name="eye-outline" size={24} color={primary} />
      <View style={styles.texts}>
        <Text style={styles.title}>Watch Only Account</Text>
        <Text style={styles.text}>
          Watch accounts allow you to monitor any Algorand address without requiring the private
          key. You can view balances and transaction history, but cannot send transactions.
        </Text>
      </View>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.lg, padding: spacing.md },
    card: {
      flexDirection: 'row',
      gap: spacing.md,
      padding: spacing.md,
      borderRadius: borderRadius.lg,
      backgroundColor: withAlpha(colors.primary, 0.1),
    },
    texts: { flex: 1, gap: spacing.xs },
    title: { ...typography.body, fontWeight: '600', color: colors.primary },
    text: { ...typography.bodySmall, color: colors.text },
    notes: { minHeight: 80, paddingVertical: spacing.sm, textAlignVertical: 'top' },
  });
