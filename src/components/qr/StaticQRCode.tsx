import { StyleSheet, View } from 'react-native';
import QRCode from 'react-native-qrcode-svg';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

export interface StaticQRCodeProps {
  text: string;
  /** The width and height of the code, without the margin. */
  size?: number;
  /** The name for screen readers. */
  label?: string;
  color?: string;
  backgroundColor?: string;
}

/** A QR code with the margin that scanners need. It is dark on light in all themes. */
export function StaticQRCode({
  text,
  size = 220,
  label = 'QR code',
  color = '#000000',
  backgroundColor = 'white',
}: StaticQRCodeProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View
      accessible
      accessibilityIgnoresInvertColors // many scanners can't read light on dark
      role="img"
      aria-label={label}
      style={[styles.container, { backgroundColor }]}
    >
      <QRCode
        value={text}
        size={size}
        ecl="L" // low error correction: a screen isn't damaged, and larger modules are easier to scan
        color={color}
        backgroundColor={backgroundColor}
      />
    </View>
  );
}

const createStyles = ({ spacing, borderRadius }: Theme) =>
  StyleSheet.create({ container: { padding: spacing.md, borderRadius: borderRadius.md } });
