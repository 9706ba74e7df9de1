import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { useMemo, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import { ListSkeleton } from '@/components/ui/rows/ListSkeleton';
import type { NetworkId } from '@/services/network/networks';
import { SwapService } from '@/services/swap/SwapService';
import { NO_TOKENS } from '@/screens/swap/swapTexts';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { listTokens, searchTokens, type SwapTokenWithBalance } from './tokenList';
import { TokenRow } from './TokenRow';
import { useSwapBalance } from './useSwapBalance';

interface TokenSelectorProps {
  visible: boolean;
  accountId: string;
  networkId: NetworkId;
  selectedTokenId?: number;
  /** The other token of the swap. */
  excludeTokenId?: number;
  ownedOnly?: boolean;
  onClose: () => void;
  onSelect: (token: SwapTokenWithBalance) => void;
}

const snapPoints = ['80%'];

/** Selects one of the tokens that the network's swap provider supports. */
export function TokenSelector({ visible, onClose, ...list }: TokenSelectorProps) {
  return (
    <Sheet
      isVisible={visible}
      onClose={onClose}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
    >
      <SheetHeader
        title={list.ownedOnly ? 'Select Token to Swap' : 'Select Token'}
        onClose={onClose}
      />
      <TokenList {...list} onClose={onClose} />
    </Sheet>
  );
}

/** Only mounted while the sheet is open, so that the search is empty at each opening. */
function TokenList(props: Omit<TokenSelectorProps, 'visible'>) {
  const { accountId, networkId, excludeTokenId, ownedOnly } = props;
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const [search, setSearch] = useState('');
  const { balance, hasFailed, reload } = useSwapBalance(accountId, networkId);
  const offer = useDebouncedQuery(networkId, () => SwapService.getProvider(networkId).getTokens());
  const offered = offer.data;
  // The provider returns no tokens only when it can't be reached
  const isUnreachable = offered?.length === 0;
  useRegularRetry(isUnreachable ? offer.refetchQuietly : undefined);
  const tokens = useMemo(
    () =>
      offered && balance && listTokens(offered, balance, { networkId, excludeTokenId, ownedOnly }),
    [offered, balance, networkId, excludeTokenId, ownedOnly],
  );

  function renderEmptyList() {
    if (hasFailed)
      return (
        <PageNotice
          icon="cloud-offline-outline"
          text="Your balance could not be loaded."
          onRetry={reload}
        />
      );
    if (!tokens)
      return (
        <ListSkeleton showsLabel label={balance ? 'Loading tokens...' : 'Loading balances...'} />
      );
    if (isUnreachable)
      return <PageNotice icon="cloud-offline-outline" text={NO_TOKENS} onRetry={offer.refetch} />;
    let text = 'No swappable tokens available';
    if (ownedOnly) {
      const ownsOther = listTokens(offered!, balance!, { networkId, ownedOnly }).length > 0;
      text = ownsOther
        ? 'The only token you can swap is the one to receive. Choose another token to receive first.'
        : "You don't have any tokens to swap";
    }
    if (search) text = 'Try a different search term';
    return <PageNotice icon="search-outline" title="No tokens found" text={text} />;
  }

  return (
    <>
      <View style={styles.search}>
        <GlassInput
          size="sm"
          leftIcon="search"
          placeholder="Search by name, symbol, or ID..."
          accessibilityLabel="Search tokens"
          returnKeyType="search"
          autoCapitalize="none"
          autoCorrect={false}
          clearButton
          value={search}
          onChangeText={setSearch}
        />
      </View>
      <BottomSheetFlatList
        data={searchTokens(tokens ?? [], search)}
        keyExtractor={({ id }: SwapTokenWithBalance) => String(id)}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={{ paddingBottom: bottom }}
        ListHeaderComponent={
          ownedOnly && balance?.lacksTokens ? (
            <View style={styles.search}>
              {balance.hasMoreTokens ? (
                <RetryNotice text="This account has more tokens than the wallet can list." />
              ) : (
                <RetryNotice text="Token balances could not be updated." onRetry={reload} />
              )}
            </View>
          ) : undefined
        }
        ListEmptyComponent={renderEmptyList()}
        renderItem={({ item: token }: { item: SwapTokenWithBalance }) => (
          <TokenRow
            token={token}
            networkId={networkId}
            isSelected={token.id === props.selectedTokenId}
            onPress={() => {
              Keyboard.dismiss();
              props.onSelect(token);
              props.onClose();
            }}
          />
        )}
      />
    </>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ search: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm } });
