import { useEffect, useState } from 'react';

import { useTheme } from '@/theme/useTheme';
import { NFTThemeSelector } from './NFTThemeSelector';
import { ThemeSwitcher } from './ThemeSwitcher';

type ThemeSheet = 'switcher' | 'selector';

/** Lets one sheet go down before the other comes up. */
const PAUSE = 300;

/** The theme's sheet, which gives way to the one for choosing an NFT and comes back after it. */
export function ThemeSheets({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { themeMode, setThemeMode } = useTheme();
  const [wanted, setWanted] = useState<ThemeSheet>('switcher');
  const [ready, setReady] = useState(wanted);
  const isShown = (sheet: ThemeSheet) => visible && sheet === wanted && sheet === ready;

  useEffect(() => {
    if (wanted === ready) return;
    const timer = setTimeout(() => setReady(wanted), PAUSE);
    return () => clearTimeout(timer);
  }, [wanted, ready]);

  return (
    <>
      <ThemeSwitcher
        visible={isShown('switcher')}
        onClose={onClose}
        currentTheme={themeMode}
        onThemeSelect={setThemeMode}
        onNFTThemeSelect={() => setWanted('selector')}
      />
      <NFTThemeSelector visible={isShown('selector')} onClose={() => setWanted('switcher')} />
    </>
  );
}
