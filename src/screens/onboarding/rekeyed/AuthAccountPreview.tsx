/*
 * Shows a card with the details of a single account, or a placeholder when no account is passed.
 * Everything comes from the `account` prop, so the card keeps no state and follows whatever its
 * parent passes next. Amounts and asset counts go through the same helpers as in the rows, but the
 * balance has six decimals here instead of three.
 */
import { StyleSheet, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { CopyBox } from '@/components/ui/content/CopyBox';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { NetworkBadge } from '@/components/networks/NetworkBadge';
import { Note } from '@/components/ui/content/Note';
import { NothingChosen } from '@/screens/onboarding/preview/NothingChosen';
import { PreviewTitle } from '@/screens/onboarding/preview/PreviewTitle';
import { assetText, coinText } from './coinText';
import { describeOtherKey, type FoundAccount } from './foundAccounts';

/** The details of one of the accounts found. */
export function AuthAccountPreview({ account }: { account?: FoundAccount }) {
  // Called before the early return below, because hooks must run in the same order on each render,
  // with or without an account.
  const styles = useThemedStyles(createStyles);
  // `useAuthAccountSearch` leaves its `previewed` undefined until a search has found something,
  // and again when a later one finds nothing.
  if (!account) {
    return (
      <NothingChosen icon="shield-checkmark-outline" title="Select an auth account to preview">
        Choose one or more auth accounts from the list above to view details and import them into
        your wallet.
      </NothingChosen>
    );
  }
  // `firstSeen` can be undefined, and its row is then left out. The explicit comparison below
  // keeps the row for a value of 0, which a plain truth test would treat as missing.
  const { address, authAddress, networkId, networkName, assetCount, firstSeen } = account;
  // `otherKeyNetworks` lists the searched networks on which this address wasn't found. An empty
  // list gives no warning, while ['zun-mainnet'] adds a note that names that network.
  const { existsInWallet, otherKeyNetworks } = account;
  return (
    <GlassCard>
      <View style={styles.content}>
        <PreviewTitle
          icon="shield-checkmark-outline"
          badge={<NetworkBadge networkId={networkId} />}
        >
          Auth Account Details
        </PreviewTitle>
        <DetailRow label="Network" value={networkName} />
        <CopyBox label="Account Address" address={address} isSilent />
        <CopyBox label="Auth Address (Ledger)" address={authAddress} isSilent />
        <DetailRow label="Balance" value={coinText(account, 6)} />
        <DetailRow label="Assets" value={assetText(assetCount)} />
        {firstSeen !== undefined && (
          <DetailRow label="First Seen" value={new Date(firstSeen).toLocaleDateString()} />
        )}
        <DetailRow
          label="Status"
          value={existsInWallet ? 'Already imported' : 'Ready to import'}
          variant={existsInWallet ? 'muted' : 'primary'}
        />
        {otherKeyNetworks.length > 0 && (
          <Note icon="warning" color="warning">
            {describeOtherKey(otherKeyNetworks)}
          </Note>
        )}
        <Note icon="information-circle" color="primary">
          This account has been rekeyed to use your Ledger device for signing. You&apos;ll be able
          to manage this account using your Ledger hardware wallet.
        </Note>
      </View>
    </GlassCard>
  );
}

const createStyles = ({ spacing }: Theme) => StyleSheet.create({ content: { gap: spacing.md } });
