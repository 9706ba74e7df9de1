import { type ComponentRef, useRef } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import type { NetworkId } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { assetKey, keyOf, type SendAssetOption } from '@/screens/send/form/assetOptions';
import { OptionCard } from './OptionCard';
import { SingleOptionCard } from './SingleOptionCard';

export interface NetworkAssetSelectorProps {
  options: readonly SendAssetOption[];
  selectedAssetId?: number;
  selectedNetworkId?: NetworkId;
  onSelect: (networkId: NetworkId, assetId: number) => void;
  disabled?: boolean;
}

/** A token's twins on both networks as cards to choose from. A single option that is already selected is only shown. */
export function NetworkAssetSelector({
  options,
  selectedAssetId,
  selectedNetworkId,
  onSelect,
  disabled = false,
}: NetworkAssetSelectorProps) {
  const styles = useThemedStyles(createStyles);
  const { spacing } = useTheme().theme;
  const row = useRef<ComponentRef<typeof ScrollView>>(null);
  const selected =
    selectedNetworkId !== undefined &&
    selectedAssetId !== undefined &&
    assetKey(selectedNetworkId, selectedAssetId);

  const [only] = options;
  if (!only) return null;
  // An option that isn't selected differs from the requested asset, so the user has to choose it explicitly
  if (options.length === 1 && keyOf(only) === selected) return <SingleOptionCard option={only} />;

  return (
    <View style={styles.selector}>
      <Text accessibilityRole="header" style={styles.title}>
        Select Asset
      </Text>
      <ScrollView
        ref={row}
        horizontal
        role="radiogroup"
        aria-label="Select Asset"
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        style={styles.scroller}
        contentContainerStyle={styles.cards}
      >
        {options.map((option) => {
          const isSelected = keyOf(option) === selected;
          return (
            <OptionCard
              key={keyOf(option)}
              option={option}
              isSelected={isSelected}
              disabled={disabled}
              onPress={() => onSelect(option.networkId, option.assetId)}
              onLayout={({ nativeEvent: { layout } }) => {
                if (isSelected)
                  row.current?.scrollTo({ x: layout.x - spacing.xl, animated: false });
              }}
            />
          );
        })}
      </ScrollView>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    selector: { gap: spacing.xs },
    title: {
      ...typography.bodySmall,
      alignSelf: 'flex-start',
      fontWeight: '600',
      color: colors.textSecondary,
    },
    // Cards scroll to the edge of the screen, over the padding of its content
    scroller: { marginHorizontal: -spacing.md },
    cards: { gap: spacing.sm, paddingHorizontal: spacing.md },
  });
