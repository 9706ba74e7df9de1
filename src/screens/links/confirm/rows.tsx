import { Text, View } from 'react-native';

import { Note } from '@/components/ui/content/Note';
import { monospace } from '@/theme/monospace';
import { useTheme } from '@/theme/useTheme';
import { quoteText } from '@/utils/sanitizeText';

interface EncodedRowProps {
  label: string;
  text: string;
  /** If the text is longer, only this many characters are shown of its beginning and of its end. */
  endLength: number;
}

/** A key or an argument. It is shown below its label, because a phone is too narrow for both in one line. */
export function EncodedRow({ label, text, endLength }: EncodedRowProps) {
  const { colors, typography } = useTheme().theme;
  const shown =
    text.length > 2 * endLength ? `${text.slice(0, endLength)}...${text.slice(-endLength)}` : text;
  return (
    <View>
      <Text style={[typography.bodySmall, { color: colors.textSecondary }]}>{label}</Text>
      <Text
        style={[
          typography.caption,
          { fontFamily: monospace, letterSpacing: 0, color: colors.text },
        ]}
      >
        {quoteText(shown, shown.length)}
      </Text>
    </View>
  );
}

export const NotInWallet = () => (
  <Note icon="warning" color="warning">
    This address is not in your wallet
  </Note>
);
