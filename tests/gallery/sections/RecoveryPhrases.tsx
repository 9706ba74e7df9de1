/*
 * Shows one phrase in three ways: a grid that starts blurred and is toggled by its reveal button,
 * a grid with a copy button, and the default layout as it looks after copying.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { MnemonicDisplay } from '@/components/phrase/MnemonicDisplay';
import { useTheme } from '@/theme/useTheme';

/**
 * 23 repeated words and two others make 25.
 */
const phrase = `${'abandon '.repeat(23)}disorder property`;

export function RecoveryPhrases() {
  const { theme } = useTheme();
  const [isHidden, setIsHidden] = useState(true);
  return (
    <View style={{ gap: theme.spacing.lg }}>
      <MnemonicDisplay
        mnemonic={phrase}
        layout="grid"
        isBlurred={isHidden}
        showRevealButton
        onToggleReveal={() => setIsHidden(!isHidden)}
      />
      <MnemonicDisplay mnemonic={phrase} layout="grid" showCopyButton />
      <MnemonicDisplay mnemonic={phrase} showCopyButton hasCopied />
    </View>
  );
}
