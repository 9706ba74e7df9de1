import type { ReactNode } from 'react';
import { BackHandler, Modal, Platform, StyleSheet, View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';

interface TopLayerProps {
  children: ReactNode;
}

/**
 * Covers everything on screen, also what the platform draws above the app's own views: routes presented as
 * sheets and toolkit modals. What opens later comes above it, so such things wait (see `stores/lockState`).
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
