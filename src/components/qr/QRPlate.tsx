import { StyleSheet, View } from 'react-native';
import QRCode from 'react-native-qrcode-svg';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

export interface QRPlateProps {
  text: string;
  /** Of the code's side. */
  size?: number;
  /** What screen readers say it is. */
  label?: string;
  color?: string;
  backgroundColor?: string;
}

/** A code with the margin that scanners need, dark on light whatever the theme. */
export function QRPlate({
  text,
  size = 220,
  label = 'QR code',
  color = '#000000',
  backgroundColor = 'white',
}: QRPlateProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View accessible role="img" aria-label={label} style={[styles.plate, { backgroundColor }]}>
      <QRCode
        value={text}
        size={size}
        ecl="L" // a screen has no scratches, and larger modules help more
        color={color}
        backgroundColor={backgroundColor}
      />
    </View>
  );
}

const createStyles = ({ spacing, borderRadius }: Theme) =>
  StyleSheet.create({ plate: { padding: spacing.md, borderRadius: borderRadius.md } });
