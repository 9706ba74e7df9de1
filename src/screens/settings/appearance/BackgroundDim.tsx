import { StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { Slider } from '@/components/ui/inputs/Slider';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';

/** How strongly the NFT's picture behind the screens is dimmed. Absent while there is none. */
export function BackgroundDim() {
  const styles = useThemedStyles(createStyles);
  const { theme, nftThemeEnabled, nftBackgroundEnabled, ...context } = useTheme();
  if (!nftThemeEnabled || !nftBackgroundEnabled) return null;
  const { nftOverlayIntensity, setNFTOverlayIntensity } = context;
  return (
    <View style={styles.dim}>
      <View style={styles.line}>
        <Icon
          name={theme.mode === 'dark' ? 'moon' : 'sunny'}
          size={18}
          color={theme.colors.primary}
        />
        <Text style={styles.label}>Background Dim</Text>
        <Text style={styles.value}>{`${Math.round(nftOverlayIntensity * 100)}%`}</Text>
      </View>
      <Slider
        label="Background Dim"
        value={nftOverlayIntensity}
        onChange={setNFTOverlayIntensity}
      />
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    dim: { paddingHorizontal: spacing.md, paddingTop: spacing.sm },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    label: { ...typography.body, flex: 1, color: colors.text },
    value: { ...typography.bodySmall, color: colors.textMuted },
  });
