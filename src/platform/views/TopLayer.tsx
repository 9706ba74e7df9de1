import type { ReactNode } from 'react';
import { BackHandler, Modal, Platform, StyleSheet, View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';

interface TopLayerProps {
  children: ReactNode;
}

/**
 * Covers everything on screen, including native modals and routes presented as sheets. A modal that opens later would
 * still be above it, so modals wait while the app is locked (see `stores/lockState`).
 */
export function TopLayer({ children }: TopLayerProps) {
  const content = <View style={styles.fill}>{children}</View>;
  if (Platform.OS === 'ios') return <FullWindowOverlay>{content}</FullWindowOverlay>;
  return (
    <Modal
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={() => BackHandler.exitApp()}
    >
      {content}
    </Modal>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
