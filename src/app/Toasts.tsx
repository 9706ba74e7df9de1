import { type ReactNode, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Toast, { type ToastConfig, type ToastShowParams } from 'react-native-toast-message';

import { toastConfig } from '@/components/ui/overlays/toastConfig';
import type { RouteParamList } from '@/navigation/routes';
import { useIsLocked } from '@/stores/auth/lockState';
import { spacing } from '@/theme/tokens';
import { navigationRef, onNewScreen } from './navigationRef';
import { useIsSheetOpen } from './rootSheets';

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

function isReviewOpen(): boolean {
  const route = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  return !!route && reviews.includes(route.name);
}

/** Shows messages above the app. As long as nobody would see them there, they wait. */
export function Toasts({ children }: { children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  const [message, setMessage] = useState<ToastShowParams>();
  const [height, setHeight] = useState(0);
  const [config] = useState(() => measured(setHeight));
  const waiting = useRef<ToastShowParams>(undefined);
  const isLocked = useIsLocked();
  const isSheetOpen = useIsSheetOpen();
  const isUnseen = isLocked || isSheetOpen;
  const isReview = useSyncExternalStore(onNewScreen, isReviewOpen) && !isSheetOpen;

  useEffect(() => {
    // Only notifications can be pressed. Strangers can cause them, with words that seem to be about what is signed. They
    // need not wait, as the phone lists them too
    const isNotification = message?.onPress !== undefined;
    const next = waiting.current;
    if (message && (isUnseen || (isReview && isNotification))) {
      if (!isNotification) waiting.current = message;
      Toast.hide();
    } else if (!message && next && !isUnseen) {
      waiting.current = undefined;
      Toast.show(next);
    }
  }, [message, isUnseen, isReview]);

  const room = message && isReview ? height + GAP : 0;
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
