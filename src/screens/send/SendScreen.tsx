import { StyleSheet, Text } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { GlassButton } from '../../components/GlassButton';
import { KeyboardAwareScrollView } from '../../components/KeyboardAwareScrollView';
import { useEndSpace } from '../../components/useEndSpace';
import { AccountType } from '../../services/accounts/types';
import type { Theme } from '../../theme/theme';
import { useThemedStyles } from '../../theme/useTheme';
import { AccountHeader } from '../AccountHeader';
import { AmountBlock } from './AmountBlock';
import { AssetChoice } from './AssetChoice';
import { assetKey } from './assetOptions';
import { FeeBlock } from './FeeBlock';
import { NftBlock } from './NftBlock';
import { NoteBlock } from './NoteBlock';
import { describeAsset, maxAmount, titleOf } from './paymentTexts';
import { RecipientBlock } from './RecipientBlock';
import { chooseAsset, typeAmount } from './sendForm';
import { useSend } from './useSend';

/** Where every payment begins: what is sent, to whom, how much. It ends at the confirmation. */
export function SendScreen() {
  const styles = useThemedStyles(createStyles);
  const { form, setForm, assets, draft, amountText, isBusy, send } = useSend();
  const { selected } = assets;
  const { account, recipient, nft, maySend } = draft;

  return (
    <SafeAreaView edges={['top']} style={styles.screen}>
      <AccountHeader title={titleOf(form, selected)} isFixed={isBusy} />
      <KeyboardAwareScrollView
        contentContainerStyle={[styles.content, { paddingBottom: useEndSpace() }]}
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
        <RecipientBlock
          field={form.recipient}
          recipient={recipient}
          networkId={form.networkId}
          onChange={(field) => setForm((last) => ({ ...last, recipient: field }))}
          disabled={isBusy}
        />
        {!nft && (
          <AmountBlock
            asset={describeAsset(form, selected)}
            text={amountText}
            onChange={(text) => setForm((last) => typeAmount(last, selected, text))}
            amount={draft.amount}
            max={maxAmount(draft)}
            disabled={isBusy}
          />
        )}
        <NoteBlock
          note={form.note}
          onChange={(note) => setForm((last) => ({ ...last, note }))}
          isFixed={form.isNoteFixed}
          disabled={isBusy}
        />
        <FeeBlock draft={draft} networkId={form.networkId} />
        {account?.type === AccountType.WATCH && (
          <Text style={styles.notice}>
            {maySend
              ? '🔐 Ledger signer detected for this account. You can send transactions using your Ledger device.'
              : '🔍 This is a watch-only account. You cannot send transactions from this account.'}
          </Text>
        )}
        <GlassButton
          size="lg"
          fullWidth
          variant={maySend ? 'primary' : 'secondary'}
          icon="paper-plane"
          label={isBusy ? 'Sending...' : 'Send Transaction'}
          loading={isBusy}
          disabled={!recipient.address || (!nft && !amountText) || !maySend}
          onPress={() => void send()}
        />
      </KeyboardAwareScrollView>
    </SafeAreaView>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    screen: { flex: 1 },
    content: { gap: spacing.sm, paddingHorizontal: spacing.md },
    notice: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
