import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { Footer } from '@/components/shell/Footer';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { UnifiedTransactionAuthModal } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import { showDialog } from '@/platform/dialogs/dialogs';
import { AirgapVerificationFlow } from '@/components/airgap/AirgapVerificationFlow';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { useWalletStore } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { CONNECT_LEDGER } from '@/services/transactions/check/rekeyValidation';
import { RekeyForm } from './RekeyForm';
import { ConnectLedger } from './targets/ConnectLedger';
import { Section, StatusLine } from './targets/Section';
import { type RekeyChoice, useRekeyChoice } from './useRekeyChoice';
import { useLedgerVerification } from './useLedgerVerification';
import { useRekeyExecution } from './useRekeyExecution';

/** Rekeys an account to another one on one network, or reverses its rekey there. */
export function RekeyAccountScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'RekeyAccount'>>();
  const wallet = useWalletStore((state) => state.wallet);
  const account = wallet?.accounts.find(({ id }) => id === params?.accountId);
  const leave = useCloseScreen();
  return (
    <Screen>
      {wallet && account ? (
        <RekeyContent key={account.id} account={account} wallet={wallet} leave={leave} />
      ) : (
        <>
          <Header leave={leave} />
          <PageNotice icon="alert-circle-outline" text="Account not found" />
        </>
      )}
    </Screen>
  );
}

const Header = ({ subtitle, leave }: { subtitle?: string; leave: () => void }) => (
  <UniversalHeader
    title="Rekey Account"
    subtitle={subtitle}
    showBackButton
    onBackPress={leave}
    showAccountSelector={false}
  />
);

function RekeyContent(props: { account: AccountRecord; wallet: WalletRecord; leave: () => void }) {
  const { account, wallet, leave } = props;
  const styles = useThemedStyles(createStyles);
  const choice = useRekeyChoice(account, wallet);
  const { confirm, isBusy, isSent, modal } = useRekeyExecution(leave, choice.checkAgain);
  const [isVerifying, setIsVerifying] = useState(false);
  const { method, texts, networkId, target, validationErrors, needsVerification } = choice;
  const ledger = useLedgerVerification(`${method} ${networkId} ${target?.id}`);
  const canProceed = !!target && validationErrors?.length === 0 && !isSent;

  function proceed(): void {
    if (needsVerification) setIsVerifying(true);
    else if (target)
      void ledger.verify(target, () => confirm({ account, target, method, texts, networkId }));
  }

  return (
    <>
      <Header subtitle={texts.subtitle} leave={leave} />
      <ScrollView contentContainerStyle={styles.content}>
        <RekeyForm account={account} choice={choice} />
        {target && !isSent && <Validation {...choice} isWaiting={ledger.isWaiting} />}
        <Section title="Important Notes">
          <Note icon="warning" color="warning">
            {texts.notes.map((note) => `• ${note}`).join('\n')}
          </Note>
        </Section>
      </ScrollView>
      <Footer>
        <View style={styles.buttons}>
          <GlassButton variant="secondary" label="Cancel" onPress={leave} />
          <View style={styles.proceed}>
            <GlassButton
              variant={canProceed ? 'danger' : 'secondary'}
              label={needsVerification ? 'Verify Airgap Signer' : texts.proceed}
              disabled={!canProceed}
              loading={ledger.isWaiting || isBusy}
              onPress={proceed}
              fullWidth
            />
          </View>
        </View>
      </Footer>
      {isVerifying && target && (
        <AirgapVerificationFlow
          targetAccount={target}
          networkId={networkId}
          onVerificationSuccess={() => {
            choice.markVerified();
            setIsVerifying(false);
          }}
          onVerificationFailure={(message) => {
            setIsVerifying(false);
            showDialog('Verification Failed', message);
          }}
          onCancel={() => setIsVerifying(false)}
        />
      )}
      <UnifiedTransactionAuthModal
        {...modal}
        title="Confirm Rekey"
        message="Authenticate to confirm the rekey transaction"
      />
    </>
  );
}

function Validation(props: RekeyChoice & { isWaiting: boolean }) {
  const { method, texts, validationErrors, isVerified, isWaiting } = props;
  const { success, error } = useThemeColors();
  const valid = { icon: 'checkmark-circle', color: success } as const;
  return (
    <Section title="Validation">
      {isVerified && (
        <StatusLine {...valid}>Device verified! You can now proceed with the rekey.</StatusLine>
      )}
      {!validationErrors && <StatusLine>Validating rekey transaction...</StatusLine>}
      {isWaiting && (
        <StatusLine>Connect and unlock your Ledger, and open its Algorand app.</StatusLine>
      )}
      {validationErrors?.length === 0 && !isWaiting && (
        <StatusLine {...valid}>{texts.ready}</StatusLine>
      )}
      {validationErrors?.map((message) => (
        <StatusLine key={message} icon="close-circle" color={error}>
          {message}
        </StatusLine>
      ))}
      {/* The form has this button only for a Ledger as the target */}
      {method !== 'ledger' && (
        <ConnectLedger
          isNeeded={!!validationErrors?.some((message) => message.endsWith(CONNECT_LEDGER))}
        />
      )}
    </Section>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.lg, padding: spacing.md },
    buttons: { flexDirection: 'row', gap: spacing.sm },
    proceed: { flex: 1 },
  });
