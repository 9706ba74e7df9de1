/*
 * Signs the request from the route parameters and then shows the response as a QR code for the
 * wallet. The work is done by useRequestSigning, whose status selects one of three views:
 * progress, response or failure. The status also decides the header's title and what its back
 * button does. Once the response is shown, both ways out lead to the bottom of the stack; before
 * that, or after an error, going back returns to the previous screen.
 */
import {
  type NavigationProp,
  type RouteProp,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { AnimatedQRCode } from '@/components/qr/AnimatedQRCode';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import type { RemoteSignerResponse } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { sanitizeText } from '@/utils/sanitizeText';
import type { RouteParamList } from '@/navigation/routes';
import { useRequestSigning } from './useRequestSigning';

/**
 * Keyed by the signing status, so a new status needs a title here.
 */
const titles = { signing: 'Signing...', display: 'Scan Response', error: 'Error' };

/** Signs an authorised request, and shows the signatures as a QR code for the wallet. */
export function SignatureDisplayScreen() {
  const { request } = useRoute<RouteProp<RouteParamList, 'SignatureDisplay'>>().params;
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  // Signing belongs to this hook, and no button here starts it again. Its result carries different
  // fields for each status: a count while signing, a response at the end, or an error message.
  const signing = useRequestSigning(request);
  // Drops every screen above the first one, so the user can't go back into a request that is
  // finished.
  const finish = () => navigation.dispatch(StackActions.popToTop());
  // Progress is the share of the request's transactions signed so far. After a failure, Try Again
  // goes back one screen, where the request can be authorised anew, while Cancel ends the whole
  // flow.
  return (
    <Screen>
      <UniversalHeader
        title={titles[signing.status]}
        showBackButton
        onBackPress={signing.status === 'display' ? finish : () => navigation.goBack()}
        showAccountSelector={false}
      />
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}>
        {signing.status === 'signing' && (
          <Progress fraction={signing.signed / request.txns.length} />
        )}
        {signing.status === 'display' && (
          <>
            <Response response={signing.response} />
            <GlassButton size="lg" fullWidth label="Done" onPress={finish} />
          </>
        )}
        {signing.status === 'error' && (
          <Failure
            message={signing.message}
            onRetry={() => navigation.goBack()}
            onCancel={finish}
          />
        )}
      </ScrollView>
    </Screen>
  );
}

/**
 * Expects a fraction from 0 to 1: 3 of 4 transactions give 0.75 and a bar 75% wide.
 */
function Progress({ fraction }: { fraction: number }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <>
      <ActivityIndicator size="large" color={primary} />
      <Text style={styles.title}>Signing Transactions</Text>
      <View style={styles.track}>
        <View style={[styles.bar, { width: `${fraction * 100}%` }]} />
      </View>
    </>
  );
}

function Response({ response }: { response: RemoteSignerResponse }) {
  const styles = useThemedStyles(createStyles);
  const { success } = useThemeColors();
  // The same encoded string goes into the QR code and is measured for the size shown below, so the
  // two belong together.
  const data = RemoteSignerService.encodePayload(response);
  // The keys serve as the visible labels and appear in the order written here. The id is text that
  // came in from outside, so it passes through sanitizeText before it is displayed, and a response
  // without signatures counts as 0.
  const details = {
    'Request ID': sanitizeText(response.id),
    'Transactions Signed': response.sigs?.length ?? 0,
    'QR Data Size': `${data.length} bytes`,
  };
  // The QR code is the only way the signatures leave this screen, so it stays until the user
  // presses Done or goes back.
  return (
    <>
      <Icon name="checkmark-circle" size={48} color={success} />
      <Text accessibilityRole="header" style={styles.title}>
        Transaction Signed
      </Text>
      <Text style={styles.text}>
        Scan this QR code with your wallet device to complete the transaction
      </Text>
      <AnimatedQRCode data={data} size={220} label="Signed response" />
      <GlassCard style={styles.facts}>
        {Object.entries(details).map(([label, value]) => (
          <View key={label}>
            <Text style={styles.label}>{label}</Text>
            <Text style={styles.value}>{value}</Text>
          </View>
        ))}
      </GlassCard>
    </>
  );
}

interface FailureProps {
  message: string;
  onRetry: () => void;
  onCancel: () => void;
}

/**
 * Draws the error and leaves both decisions to the caller; it doesn't know what retrying or
 * cancelling does.
 */
function Failure({ message, onRetry, onCancel }: FailureProps) {
  const styles = useThemedStyles(createStyles);
  const { error } = useThemeColors();
  return (
    <>
      <Icon name="alert-circle" size={48} color={error} />
      <Text accessibilityRole="header" style={styles.title}>
        Signing Failed
      </Text>
      <Text style={styles.text}>{message}</Text>
      <GlassButton size="lg" fullWidth label="Try Again" onPress={onRetry} />
      <GlassButton variant="secondary" size="lg" fullWidth label="Cancel" onPress={onCancel} />
    </>
  );
}

/**
 * The track hides its overflow because the bar inside has square corners: clipping gives the
 * filled part the track's rounded ends. The bar's height of 100% relies on the track's fixed
 * height.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    content: { alignItems: 'center', gap: spacing.md, padding: spacing.md },
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    text: { ...typography.body, textAlign: 'center', color: colors.textSecondary },
    track: {
      width: '100%',
      height: spacing.sm,
      borderRadius: borderRadius.pill,
      overflow: 'hidden',
      backgroundColor: colors.unfilled,
    },
    bar: { height: '100%', backgroundColor: colors.primary },
    facts: { width: '100%' },
    label: { ...typography.caption, color: colors.textSecondary },
    value: { ...typography.bodySmall, marginBottom: spacing.sm, color: colors.text },
  });
