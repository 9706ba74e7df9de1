import { Text, View } from 'react-native';

import { Note } from '@/components/ui/content/Note';
import { monospace } from '@/theme/monospace';
import { useTheme } from '@/theme/useTheme';

interface EncodedRowProps {
  label: string;
  text: string;
  /** How many characters are kept of each end of a longer text. */
  ends: number;
}

/** A key or an argument, below its label: beside it no phone has room for one line. */
export function EncodedRow({ label, text, ends }: EncodedRowProps) {
  const { colors, typography } = useTheme().theme;
  const shown = text.length > 2 * ends ? `${text.slice(0, ends)}...${text.slice(-ends)}` : text;
  return (
    <View>
      <Text style={[typography.bodySmall, { color: colors.textSecondary }]}>{label}</Text>
      <Text
        style={[
          typography.caption,
          { fontFamily: monospace, letterSpacing: 0, color: colors.text },
        ]}
      >
        {shown}
      </Text>
    </View>
  );
}

export const NotInWallet = () => (
  <Note icon="warning" color="warning">
    This address is not in your wallet
  </Note>
);
