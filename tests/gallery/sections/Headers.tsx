/*
 * Draws four variants of the shared header below each other, with the theme's medium spacing
 * between them: one that keeps its account selector, a bordered one with subtitle and back button,
 * a large title, and a floating one with a button on its right. Presses share a handler that does
 * nothing.
 */
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useTheme } from '@/theme/useTheme';
import { View } from 'react-native';

const press = () => {};

export function Headers() {
  const { theme } = useTheme();
  return (
    <View style={{ gap: theme.spacing.md }}>
      <UniversalHeader title="Wallet" onAccountSelectorPress={press} />
      <UniversalHeader
        title="Transaction details of a payment"
        subtitle="Confirmed in round 41,234,567 on the Zun network"
        showBackButton
        onBackPress={press}
        showAccountSelector={false}
        showBorder
      />
      <UniversalHeader title="Settings" largeTitle showAccountSelector={false} />
      <UniversalHeader
        title="Floating"
        floating
        showAccountSelector={false}
        rightAction={<GlassButton size="sm" variant="ghost" label="Edit" onPress={press} />}
      />
    </View>
  );
}
