/*
 * Lets the user choose a network, search it for an asset and opt in. Two hooks work on the chosen
 * network: one holds the query and its results, the other the chosen asset, its cost and the
 * authorisation. The sheet lists the results until one is chosen, and then shows that asset's
 * details in their place. Changing the network or starting a search therefore has to clear the
 * choice, or the old asset would keep covering the new results.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { OptionRow } from '@/components/ui/rows/OptionRow';
import { PageSheet } from '@/components/ui/overlays/PageSheet';
import { SheetSection } from '@/components/ui/overlays/SheetSection';
import { LiveText } from '@/components/ui/content/LiveText';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import {
  DEFAULT_NETWORK_ID,
  NETWORK_CONFIGURATIONS,
  type NetworkId,
} from '@/services/network/networks';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { AssetResults } from './AssetResults';
import { ChosenAsset } from './ChosenAsset';
import { useAssetSearch } from './useAssetSearch';
import { useOptIn } from './useOptIn';

interface AssetOptInModalProps {
  visible: boolean;
  onClose: () => void;
  /** Called after the account has opted in. */
  onSuccess: () => void;
}

/** Searches for an asset on one of the networks, and opts the active account into it. */
export function AssetOptInModal({ visible, onClose, onSuccess }: AssetOptInModalProps) {
  const styles = useThemedStyles(createStyles);
  // Not reset when the sheet opens again, so the last network stays selected as long as this
  // component is mounted.
  const [networkId, setNetworkId] = useState<NetworkId>(DEFAULT_NETWORK_ID);
  const search = useAssetSearch(networkId);
  // Runs after the opt-in. The parent hears of the success before it is asked to close the sheet.
  const choice = useOptIn(networkId, () => {
    onSuccess();
    onClose();
  });
  // There is room for one message. An error of the opt-in goes first, as it concerns the later
  // step.
  const error = choice.error ?? search.error;

  const [wasVisible, setWasVisible] = useState(visible);
  // Clears the old search on opening and not on closing, so the contents don't vanish while the
  // sheet is still on its way out. The new value has to be recorded in both directions: if closing
  // were not recorded, the next opening would look like no change and the old results would still
  // be there.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) {
      search.setQuery('');
      search.clear();
      choice.clear();
    }
  }

  // Results and choice belong to one network, since an asset ID means nothing on another one. The
  // query is kept, so the same text can be searched for again on the new network.
  const selectNetwork = (id: NetworkId) => {
    setNetworkId(id);
    search.clear();
    choice.clear();
  };
  // Used by both the search button and the search key of the keyboard. Clearing the choice first
  // brings the list of results back into view.
  const startSearch = () => {
    choice.clear();
    void search.search();
  };

  // During an opt-in the network options, the search field and the search button are locked, so
  // none of them can replace the asset that is being processed. Scrolling near the end loads more
  // results only while the list is shown, not while an asset is chosen.
  return (
    <>
      <PageSheet
        isVisible={visible}
        onClose={onClose}
        title="Add Asset"
        onNearEnd={choice.asset ? undefined : search.loadMore}
      >
        <SheetSection title="Network">
          <ButtonRow>
            {Object.values(NETWORK_CONFIGURATIONS).map(({ id, name, color }) => (
              <OptionRow
                key={id}
                label={name}
                icon="ellipse"
                iconColor={color}
                isSelected={id === networkId}
                disabled={choice.isProcessing}
                onPress={() => selectNetwork(id)}
                isHalf
              />
            ))}
          </ButtonRow>
        </SheetSection>
        <SheetSection title="Asset Search">
          <View style={styles.row}>
            <View style={styles.field}>
              <GlassInput
                accessibilityLabel="Asset Search"
                placeholder="Enter Asset ID or name"
                autoCapitalize="none"
                autoCorrect={false}
                returnKeyType="search"
                editable={!choice.isProcessing}
                value={search.query}
                onChangeText={search.setQuery}
                onSubmitEditing={startSearch}
              />
            </View>
            <GlassButton
              icon="search"
              accessibilityLabel="Search"
              loading={search.isSearching}
              disabled={choice.isProcessing}
              onPress={startSearch}
            />
          </View>
        </SheetSection>
        {error && <LiveText style={styles.error}>{error}</LiveText>}
        {choice.asset ? (
          <ChosenAsset
            asset={choice.asset}
            networkId={networkId}
            mbrCost={choice.mbrCost}
            isProcessing={choice.isProcessing}
            onOptIn={choice.optIn}
            onCancel={onClose}
          />
        ) : (
          search.assets.length > 0 && (
            <AssetResults
              assets={search.assets}
              networkId={networkId}
              hasMore={search.nextToken !== undefined}
              isLoadingMore={search.isLoadingMore === true}
              onChoose={choice.choose}
              onLoadMore={search.loadMore}
            />
          )
        )}
      </PageSheet>
      <UnifiedAuthModal {...choice.authorisation} />
    </>
  );
}

/**
 * The box of the error is tinted with the colour of its text at an opacity of 0.12, so both follow
 * the theme together.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    field: { flex: 1 },
    error: {
      ...typography.bodySmall,
      padding: spacing.md,
      borderRadius: borderRadius.md,
      backgroundColor: withAlpha(colors.error, 0.12),
      color: colors.error,
    },
  });
