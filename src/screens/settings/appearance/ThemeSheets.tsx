import { useState } from 'react';

import { useTheme } from '@/theme/useTheme';
import { NFTThemeSelector } from './NFTThemeSelector';
import { ThemeSwitcher } from './ThemeSwitcher';

/** The sheet for the theme. While the user selects an NFT in another sheet, it is closed. */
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
