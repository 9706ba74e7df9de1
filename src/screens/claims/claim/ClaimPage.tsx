import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { RecipientBlock } from '@/components/recipient/RecipientBlock';
import { AccountHeader } from '@/components/shell/AccountHeader';
import { Form } from '@/components/shell/Form';
import { GroupBlockedNotice } from '@/components/signing/group/GroupBlockedNotice';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { SettingToggle } from '@/components/ui/rows/SettingsRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { CLAIM_NETWORK, type ClaimableItem } from '@/services/claims/claimableItem';
import type { AccountRecord } from '@/services/model/types';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { useActiveAccount } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { type ClaimOptions, useClaim } from './useClaim';

interface ClaimFormProps extends ClaimOptions {
  feeLabel: string;
  /** Describes the items that fit into one group. */
  describe(items: ClaimableItem[]): {
    content: ReactNode;
    buttonLabel: string;
    /** Shown above the button. */
    note?: ReactNode;
  };
}

/** The common page for claiming one or several allowances. */
export function ClaimPage({ title, ...form }: ClaimFormProps & { title: string }) {
  const account = useActiveAccount();
  // Another tab can change the account while this screen stays open
  const isSpender = form.all.every(({ approval }) => approval.spender === account?.address);
  return (
    <Screen>
      <AccountHeader title={title} showAccountSelector={false} />
      {account && isSpender ? (
        <ClaimForm {...form} account={account} />
      ) : (
        <PageNotice
          icon="wallet-outline"
          text="These tokens were approved for another account. Switch back to it to claim them."
        />
      )}
    </Screen>
  );
}

function ClaimForm(props: ClaimFormProps & { account: AccountRecord }) {
  const styles = useThemedStyles(createStyles);
  const form = useClaim(props, props.account);
  const { fee, isBusy, submission } = form;
  const { content, buttonLabel, note } = props.describe(form.items);
  const isReadOnly = isBusy || submission.unclearOutcome !== undefined;
  return (
    <>
      <Form
        contentContainerStyle={styles.content}
        button={
          <GlassButton
            size="lg"
            fullWidth
            icon="flash"
            label={isBusy ? 'Claiming...' : buttonLabel}
            loading={isBusy}
            disabled={!form.canClaim}
            onPress={() => void form.claim()}
          />
        }
      >
        {content}
        <GlassCard padding="none">
          <SettingToggle
            icon="person-outline"
            label="Send to myself"
            value={form.isToSelf}
            onValueChange={form.setIsToSelf}
            disabled={isReadOnly}
          />
        </GlassCard>
        {!form.isToSelf && (
          <RecipientBlock
            title="Recipient Address"
            placeholder="Enter address or .zun name"
            field={form.field}
            recipient={form.recipient}
            networkId={CLAIM_NETWORK}
            onChange={form.setField}
            disabled={isReadOnly}
          />
        )}
        <GlassCard>
          <DetailRow
            label={props.feeLabel}
            value={fee === undefined ? 'Estimating...' : formatCoinsWithSymbol(fee, CLAIM_NETWORK)}
          />
        </GlassCard>
        {note}
        <GroupBlockedNotice submission={submission} />
      </Form>
    </>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ content: { gap: spacing.md, padding: spacing.md } });
