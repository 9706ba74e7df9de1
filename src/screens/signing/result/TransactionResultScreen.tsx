import {
  CommonActions,
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useNavigationState,
  useRoute,
} from '@react-navigation/native';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { finishAndWait } from '@/components/signing/outcome/showOutcome';
import { LiveText } from '@/components/ui/content/LiveText';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { openExplorer } from '@/components/web/openExplorer';
import { outcomeParams } from '@/screens/signing/confirmation/transferOutcome';
import { getTransactionUrl } from '@/services/network/explorer';
import { hasFailed, isUnclear } from '@/services/transactions/send/tell/outcome';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { Footer } from '@/components/shell/Footer';
import { ResultBadge } from './ResultBadge';
import { resultTexts } from './resultTexts';
import { TransferDetails } from './TransferDetails';
import { useLeaveWhenCovered } from './useLeaveWhenCovered';

/**
 * Shows the outcome of a payment. If it is unclear, "Try Again" finishes this very payment. If nothing was sent, it leads
 * back to the form.
 */
export function TransactionResultScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionResult'>>();
  const { transactionId, networkId, outcome, homeRoute = 'HomeMain' } = params;
  const navigation = useNavigation<NavigationProp<RouteParamList, 'TransactionResult'>>();
  useLeaveWhenCovered();
  const { run } = useOneAtATime();
  const routeNames = useNavigationState((state) => state.routeNames) as string[];
  const canGoBack = useNavigationState((state) => state.index > 0);
  const retry =
    outcome && isUnclear(outcome)
      ? async () => navigation.setParams(outcomeParams(await finishAndWait(outcome)))
      : // The form below still has the values that were entered
        canGoBack && (!outcome || hasFailed(outcome)) && (() => navigation.goBack());
  const styles = useThemedStyles(createStyles);
  const { icon, title, message, ...texts } = resultTexts(params);
  const color = useThemeColors()[texts.color];

  const goHome = () => {
    // NFTs can also be sent from the Home tab, which has no `NFTMain` screen
    const name = routeNames.includes(homeRoute) ? homeRoute : routeNames[0]!;
    navigation.dispatch(CommonActions.reset({ index: 0, routes: [{ name }] }));
  };

  return (
    <Screen>
      <ScrollView contentContainerStyle={styles.content}>
        <GlassCard borderGlow glowColor={color} padding="lg">
          <View style={styles.status}>
            <ResultBadge icon={icon} color={color} />
            <Text
              accessibilityRole="header"
              maxFontSizeMultiplier={MAX_LABEL_SCALE}
              style={styles.title}
            >
              {title}
            </Text>
            <LiveText style={styles.message}>{message}</LiveText>
          </View>
        </GlassCard>
        <TransferDetails result={params} />
        {transactionId && (
          <GlassButton
            variant="secondary"
            icon="open-outline"
            label="View in Block Explorer"
            onPress={() => openExplorer(getTransactionUrl(transactionId, networkId))}
          />
        )}
      </ScrollView>
      <Footer>
        <GlassButton
          variant={retry ? 'secondary' : 'primary'}
          size={retry ? 'md' : 'lg'}
          icon={retry ? undefined : 'home'}
          label="Back to Home"
          onPress={goHome}
          fullWidth
        />
        {retry && <GlassButton label="Try Again" onPress={() => void run(retry)} fullWidth />}
      </Footer>
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { flexGrow: 1, justifyContent: 'center', gap: spacing.md, padding: spacing.md },
    status: { alignItems: 'center', gap: spacing.sm },
    title: { ...typography.heading2, textAlign: 'center', color: colors.text },
    message: {
      ...typography.body,
      alignSelf: 'stretch',
      textAlign: 'center',
      color: colors.textSecondary,
    },
  });
