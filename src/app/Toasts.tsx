import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Toast, { type ToastConfig, type ToastShowParams } from 'react-native-toast-message';

import { toastConfig } from '@/components/ui/overlays/toastConfig';
import type { RouteParamList } from '@/navigation/routes';
import { useIsLocked, whenUnlocked } from '@/stores/auth/lockState';
import { spacing } from '@/theme/tokens';
import { navigationRef } from './navigationRef';

/** On these screens the user decides what to sign or to share. Messages push them down instead of covering a part. */
const reviews: (keyof RouteParamList)[] = [
  'TransactionConfirmation',
  'WalletConnectSessionProposal',
  'WalletConnectTransactionRequest',
  'UniversalTransactionSigning',
  'KeyregConfirm',
  'AppCallConfirm',
  'RemoteSignerTransactionReview',
];

const onNavigation = (listener: () => void) => navigationRef.addListener('state', listener);

function isReviewOpen(): boolean {
  const route = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  return route !== undefined && reviews.includes(route.name);
}

/** Shows messages above the app. While it is locked nobody would see them, so they wait. */
export function Toasts({ children }: { children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  const [message, setMessage] = useState<ToastShowParams>();
  const [height, setHeight] = useState(0);
  const [config] = useState(() => measured(setHeight));
  const isReview = useSyncExternalStore(onNavigation, isReviewOpen);
  const isLocked = useIsLocked();
  // Notifications are the ones that can be pressed. Strangers can cause them, with words that seem to be about the review
  const isNotification = message?.onPress !== undefined;

  useEffect(() => {
    if (!message || !(isLocked || (isReview && isNotification))) return;
    Toast.hide();
    if (isLocked) whenUnlocked(() => Toast.show(message));
  }, [message, isLocked, isReview, isNotification]);

  const room = message && isReview && !isLocked && !isNotification ? height + GAP : 0;
  return (
    <>
      <Animated.View style={[styles.app, gliding, { paddingTop: room }]}>{children}</Animated.View>
      <Toast
        config={config}
        position="top"
        topOffset={top + GAP}
        onShow={setMessage}
        onHide={() => setMessage(undefined)}
      />
    </>
  );
}

/** The same messages, which report their height. */
function measured(onHeight: (height: number) => void): ToastConfig {
  const types = Object.entries(toastConfig).map(([type, draw]) => [
    type,
    (params: never) => (
      <View
        style={styles.message}
        onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
      >
        {draw(params)}
      </View>
    ),
  ]);
  return Object.fromEntries(types);
}

const GAP = spacing.sm;
const gliding = { transitionProperty: 'paddingTop', transitionDuration: 250 } as const;

const styles = StyleSheet.create({
  app: { flex: 1 },
  message: { width: '100%', alignItems: 'center', pointerEvents: 'box-none' },
});
