import { useState } from 'react';

import { useTheme } from '@/theme/useTheme';
import { NFTThemeSelector } from './NFTThemeSelector';
import { ThemeSwitcher } from './ThemeSwitcher';

/** The theme's sheet, which gives way to the one for choosing an NFT and comes back after it. */
export function ThemeSheets({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { themeMode, setThemeMode } = useTheme();
  const [isChoosing, setIsChoosing] = useState(false);
  return (
    <>
      <ThemeSwitcher
        visible={visible && !isChoosing}
        onClose={onClose}
        currentTheme={themeMode}
        onThemeSelect={setThemeMode}
        onNFTThemeSelect={() => setIsChoosing(true)}
      />
      <NFTThemeSelector visible={visible && isChoosing} onClose={() => setIsChoosing(false)} />
    </>
  );
}
