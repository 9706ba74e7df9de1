import { StyleSheet, Text, View } from 'react-native';

import { Slider } from '@/components/ui/inputs/Slider';
import { SettingWithControl } from '@/components/ui/rows/SettingsRow';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';

/** Sets how much the NFT picture in the background is dimmed. Hidden if there is no such picture. */
export function BackgroundDim() {
  const styles = useThemedStyles(createStyles);
  const { theme, nftThemeEnabled, nftBackgroundEnabled, ...context } = useTheme();
  if (!nftThemeEnabled || !nftBackgroundEnabled) return null;
  const { nftOverlayIntensity, setNFTOverlayIntensity } = context;
  return (
    <>
      <SettingWithControl icon={theme.mode === 'dark' ? 'moon' : 'sunny'} label="Background Dim">
        <Text style={styles.value}>{`${Math.round(nftOverlayIntensity * 100)}%`}</Text>
      </SettingWithControl>
      <View style={styles.slider}>
        <Slider
          label="Background Dim"
          value={nftOverlayIntensity}
          onChange={setNFTOverlayIntensity}
        />
      </View>
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    value: { ...typography.bodySmall, color: colors.textMuted },
    slider: { paddingHorizontal: spacing.md, marginTop: -spacing.sm },
  });
