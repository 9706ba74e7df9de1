import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useMemo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { AnimatedQRCode } from '@/components/qr/AnimatedQRCode';
import { ExchangeSteps } from '@/components/qr/ExchangeSteps';
import { Footer } from '@/components/shell/Footer';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Screen } from '@/components/ui/layout/Screen';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { RequestSummary } from './RequestSummary';

const steps = [
  'Open the Zun app on your signer device',
  'Tap "Scan Signing Request" and scan this QR code',
  'Review and sign on your signer device',
  'Tap "Scan Response" below to complete',
];

/** Shows a signing request as a QR code for the signer phone. `onComplete` gets the signed transactions. */
export function SignRequestDisplayScreen() {
  const { request, onComplete } =
    useRoute<RouteProp<RouteParamList, 'SignRequestDisplay'>>().params;
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const code = useMemo(() => RemoteSignerService.encodePayload(request), [request]);
  const close = () => navigation.goBack();

  function scanResponse(): void {
    useRemoteSignerStore.getState().createPendingSignatureRequest(request, (response) => {
      if (response.ok && response.sigs)
        onComplete?.(RemoteSignerService.extractSignedTransactions(response));
    });
    navigation.navigate('SignatureScanner', { requestId: request.id });
  }

  return (
    <Screen>
      <View style={styles.header}>
        <SheetHeader title="Sign with Remote Signer" onClose={close} />
      </View>
      <ScrollView contentContainerStyle={styles.content}>
        <GlassCard>
          <ExchangeSteps steps={steps} />
        </GlassCard>
        <AnimatedQRCode data={code} size={200} label="Signing request" />
        <RequestSummary request={request} />
        <GlassCard>
          <View style={styles.rows}>
            <DetailRow label="Request ID" value={request.id} variant="code" />
            <DetailRow label="Network" value={request.net} />
            <DetailRow label="QR Data Size" value={`${code.length} bytes`} />
          </View>
        </GlassCard>
      </ScrollView>
      <Footer>
        <GlassButton variant="secondary" label="Cancel" onPress={close} fullWidth />
        <GlassButton label="Scan Response" onPress={scanResponse} fullWidth />
      </Footer>
    </Screen>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    header: { paddingTop: spacing.md },
    content: { gap: spacing.md, padding: spacing.md },
    rows: { gap: spacing.sm },
  });
