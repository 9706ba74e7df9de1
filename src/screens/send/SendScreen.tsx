import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { StyleSheet, Text } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { useTakesLong } from '@/components/hooks/useTakesLong';
import { getNetworkDisplayName } from '@/services/network/networks';
import type { RouteParamList } from '@/navigation/routes';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { AccountHeader } from '@/components/shell/AccountHeader';
import { Form } from '@/components/shell/Form';
import { AmountBlock } from '@/components/form/AmountBlock';
import { AssetChoice } from './assetChoice/AssetChoice';
import { assetKey } from './form/assetOptions';
import { FeeBlock } from './blocks/FeeBlock';
import { NftBlock } from './blocks/NftBlock';
import { NoteBlock } from '@/components/form/NoteBlock';
import { describeAsset, maxAmount, titleOf } from './form/paymentTexts';
import { RecipientBlock } from '@/components/recipient/RecipientBlock';
import {
  changeRecipient,
  chooseAsset,
  hasChosenToken,
  typeAmount,
  withoutRecipient,
} from './form/sendForm';
import { useSend } from './hooks/useSend';

const CANNOT_SEND =
  '🔍 This is a watch-only account. You cannot send transactions from this account.';
const NOT_CHECKED = 'Who signs for this account could not be looked up. Check your connection.';

/** The form for all payments. Its button opens the confirmation screen. */
export function SendScreen() {
  const styles = useThemedStyles(createStyles);
  const { form, setForm, assets, draft, recipientNetwork, amountText, isBusy, send, ...signing } =
    useSend();
  const { selected } = assets;
  const { account, recipient, notice, nft, canSend } = draft;
  const isUpdating = useTakesLong(assets.isUpdating);
  const isAssetUnknown = !selected && assets.isLoading;
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const scan = () => {
    const isInNfts = navigation.getState().routeNames.includes('NFTMain');
    navigation.navigate('QRScanner', {
      tab: isInNfts ? 'NFTs' : 'Home',
      hasChosenToken: hasChosenToken(withoutRecipient(form)),
    });
  };

  const header = (
    <AccountHeader
      title={titleOf(form, selected)}
      isFixed={isBusy}
      account={account}
      onAccountSelect={(accountId) => setForm((last) => ({ ...last, accountId }))}
    />
  );
  if (signing.isChecking) {
    return (
      <Screen>
        {header}
        <PageLoading text="Looking up who signs for this account..." />
      </Screen>
    );
  }
  if (signing.isWatchOnly) {
    return (
      <Screen>
        {header}
        <PageNotice
          icon="eye-outline"
          title="Watch Only Account"
          text={signing.checkAgain ? NOT_CHECKED : CANNOT_SEND}
          onRetry={signing.checkAgain}
        />
      </Screen>
    );
  }
  return (
    <Screen>
      {header}
      <Form
        contentContainerStyle={styles.content}
        button={
          <GlassButton
            size="lg"
            fullWidth
            variant={canSend ? 'primary' : 'secondary'}
            icon="paper-plane"
            label={isBusy ? 'Sending...' : 'Send Transaction'}
            loading={isBusy}
            disabled={!recipient.address || (!nft && (!amountText || isAssetUnknown)) || !canSend}
            onPress={() => void send()}
          />
        }
      >
        {nft ? (
          <NftBlock nft={nft} />
        ) : (
          <AssetChoice
            assets={assets}
            onSelect={(networkId, id) =>
              setForm((last) => chooseAsset(last, assetKey(networkId, id)))
            }
            disabled={isBusy}
          />
        )}
        {!canSend && (
          <Note icon="eye-outline" color="warning">
            {`On ${getNetworkDisplayName(selected?.networkId ?? form.networkId)}, this wallet cannot sign for this account.`}
          </Note>
        )}
        <RecipientBlock
          title="Recipient Address or Name"
          placeholder="Enter address"
          onScan={scan}
          field={form.recipient}
          recipient={recipient}
          networkId={recipientNetwork}
          onChange={(field) => setForm((last) => changeRecipient(last, field))}
          payer={account}
          disabled={isBusy}
        />
        {notice && (
          <Note icon="alert-circle" color="warning">
            {notice}
          </Note>
        )}
        {!nft && (
          <AmountBlock
            asset={describeAsset(form, selected)}
            text={amountText}
            onChange={(text) => setForm((last) => typeAmount(last, selected, text))}
            amount={draft.amount}
            max={selected && maxAmount(draft)}
            isUpdating={isUpdating}
            disabled={isBusy}
          />
        )}
        <NoteBlock
          note={form.note.text}
          onChange={(text) => setForm((last) => ({ ...last, note: { text } }))}
          isFixed={form.note.isFixed ?? false}
          disabled={isBusy}
        />
        <FeeBlock draft={draft} networkId={form.networkId} />
        {signing.hasLedgerSigner && (
          <Text style={styles.notice}>
            🔐 Ledger signer detected for this account. You can send transactions using your Ledger
            device.
          </Text>
        )}
      </Form>
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm, padding: spacing.md },
    notice: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
