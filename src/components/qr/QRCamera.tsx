import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, Linking, StyleSheet, Text, View } from 'react-native';

import { CameraView, prepareScanner, useCameraPermissions } from '@/platform/device/scanner';
import { onForeground } from '@/platform/runtime/foreground';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { useVisibility } from '@/components/hooks/useVisibility';
import { useStableCallback } from '@/components/hooks/useStableCallback';

interface RefusalTexts {
  title: string;
  text: string;
  /** On the button that asks again. */
  action: string;
}

const usualRefusal: RefusalTexts = {
  title: 'Camera Permission Required',
  text: 'We need camera access to scan QR codes',
  action: 'Grant Permission',
};

interface QRCameraProps {
  /** Every code in every picture: the same one comes many times a second. */
  onRead: (text: string) => void;
  /** Brings up the system's question at once, for a screen that is good for nothing without a camera. */
  asksAtOnce?: boolean;
  /** What is said once the camera is refused. */
  refusal?: Partial<RefusalTexts>;
  /** What can be done then without a camera. */
  alternative?: ReactNode;
  /** A way out then, where the screen has no header. */
  onCancel?: () => void;
  facing?: 'back' | 'front';
  /** Drawn over the picture. */
  children?: ReactNode;
}

/** The camera, reading QR codes, once the user allows it. */
export function QRCamera(props: QRCameraProps) {
  const { onRead, asksAtOnce = false, refusal, onCancel, facing = 'back', children } = props;
  const styles = useThemedStyles(createStyles);
  const [permission, request, look] = useCameraPermissions({ request: asksAtOnce });
  const { isFocused, isLocked } = useVisibility();
  const isRefused = permission?.granted === false;
  const lookAgain = useStableCallback(() => void look());
  // It may have been granted in the system's settings
  useEffect(() => (isRefused ? onForeground(lookAgain) : undefined), [isRefused, lookAgain]);
  useState(prepareScanner); // before the camera looks for its first code
  // A browser's camera keeps the first function that it is given
  const read = useStableCallback(({ data }: { data: string }) => {
    // Beneath the lock the camera goes on seeing
    if (!isLocked) onRead(data);
  });

  if (!permission) {
    return (
      <View style={styles.noAccess}>
        <ActivityIndicator />
        <Text style={styles.text}>Requesting camera permission...</Text>
      </View>
    );
  }
  if (!permission.granted) {
    return (
      <NoAccess
        {...usualRefusal}
        {...refusal}
        onGrant={permission.canAskAgain ? request : Linking.openSettings}
        alternative={props.alternative}
        onCancel={onCancel}
      />
    );
  }
  return (
    <View style={styles.camera}>
      {isFocused && (
        <CameraView
          style={StyleSheet.absoluteFill}
          facing={facing}
          barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
          onBarcodeScanned={read}
        />
      )}
      {children}
    </View>
  );
}

interface NoAccessProps extends RefusalTexts {
  alternative?: ReactNode;
  onGrant: () => void;
  onCancel?: () => void;
}

function NoAccess({ title, text, action, alternative, onGrant, onCancel }: NoAccessProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  return (
    <View style={styles.noAccess}>
      <Icon name="camera-outline" size={48} color={textMuted} />
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.text}>{text}</Text>
      <GlassButton label={action} onPress={onGrant} />
      {alternative}
      {onCancel && <GlassButton variant="secondary" label="Cancel" onPress={onCancel} />}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    camera: { flex: 1, width: '100%', overflow: 'hidden', backgroundColor: '#000000' },
    noAccess: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.md,
      padding: spacing.lg,
    },
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    text: { ...typography.body, textAlign: 'center', color: colors.textSecondary },
  });
