import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { OptionRow } from '@/components/ui/rows/OptionRow';
import { SheetSection } from '@/components/ui/overlays/SheetSection';
import { Toggle } from '@/components/ui/buttons/Toggle';
import { useIsNetworkDisabled } from '@/platform/http/offline';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { RemotePicture } from '@/components/ui/RemotePicture';

/** The NFT theme: its NFT, its colour palette, and whether its picture is the background. */
export function NftThemeSection({ onSelect }: { onSelect: () => void }) {
  const styles = useThemedStyles(createStyles);
  const theme = useTheme();
  const isOffline = useIsNetworkDisabled();
  const nft = theme.nftThemeData;
  return (
    <SheetSection title="NFT Theme">
      <View style={styles.row}>
        {nft && <RemotePicture source={nft.imageUrl} style={styles.picture} />}
        <View style={styles.texts}>
          <Text style={styles.label}>{nft?.nftName || 'Use NFT Theme'}</Text>
          {nft && <Text style={styles.detail}>{`${nft.contractId}:${nft.tokenId}`}</Text>}
        </View>
        <Toggle
          accessibilityLabel="Use NFT Theme"
          value={theme.nftThemeEnabled}
          onValueChange={theme.setNFTThemeEnabled}
        />
      </View>
      {theme.nftThemeEnabled && !isOffline && (
        <GlassButton
          variant="secondary"
          icon="images-outline"
          label={nft ? 'Change NFT' : 'Select NFT'}
          onPress={onSelect}
        />
      )}
      {theme.nftThemeEnabled && nft && theme.nftPalettes.length > 0 && (
        <>
          <View style={styles.row}>
            <Text style={[styles.texts, styles.label]}>Show Background Image</Text>
            <Toggle
              accessibilityLabel="Show Background Image"
              value={theme.nftBackgroundEnabled}
              onValueChange={theme.setNFTBackgroundEnabled}
            />
          </View>
          <Text style={styles.detail}>Color Palette</Text>
          {theme.nftPalettes.map(({ name }, index) => (
            <OptionRow
              key={name}
              label={name}
              icon="color-palette-outline"
              isSelected={index === theme.selectedPaletteIndex}
              onPress={() => void theme.setSelectedPaletteIndex(index)}
            />
          ))}
        </>
      )}
    </SheetSection>
  );
}

const size = 44;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: 52 },
    picture: { width: size, height: size, borderRadius: size / 2 },
    texts: { flex: 1 },
    label: { ...typography.body, color: colors.text },
    detail: { ...typography.bodySmall, color: colors.textSecondary },
  });
