import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { openAppSettings } from '@/platform/device/appSettings';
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
  /** The label of the button that requests the permission. */
  action: string;
}

const defaultRefusal: RefusalTexts = {
  title: 'Camera Permission Required',
  text: 'We need camera access to scan QR codes',
  action: 'Grant Permission',
};

interface QRCameraProps {
  /** Called for each code in each frame: many times a second for the same code. */
  onRead: (text: string) => void;
  /** Requests the permission when mounted, for screens that are useless without a camera. */
  requestsOnMount?: boolean;
  /** The texts shown while the permission is denied. */
  refusal?: Partial<RefusalTexts>;
  /** Added to these texts: a way to continue without a camera. */
  alternative?: ReactNode;
  /** Adds a cancel button to these texts, for screens without a header. */
  onCancel?: () => void;
  facing?: 'back' | 'front';
  /** Shown above the camera picture. */
  children?: ReactNode;
}

/** Scans QR codes with the camera. Requests the permission if needed. */
export function QRCamera(props: QRCameraProps) {
  const { onRead, requestsOnMount = false, refusal, onCancel, facing = 'back', children } = props;
  const styles = useThemedStyles(createStyles);
  const [permission, request, getPermission] = useCameraPermissions({ request: requestsOnMount });
  const { isFocused, isLocked } = useVisibility();
  const isRefused = permission?.granted === false;
  const checkPermission = useStableCallback(() => void getPermission());
  // The user may have granted the permission in the system's settings
  useEffect(
    () => (isRefused ? onForeground(checkPermission) : undefined),
    [isRefused, checkPermission],
  );
  useState(prepareScanner); // before the camera scans its first frame
  // In browsers, `CameraView` keeps using the first callback that it gets
  const read = useStableCallback(({ data }: { data: string }) => {
    // The camera continues to scan below the lock screen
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
        {...defaultRefusal}
        {...refusal}
        onGrant={(!permission.canAskAgain && openAppSettings) || request}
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
