import type { ReactNode } from 'react';
import { useWindowDimensions } from 'react-native';
import {
  SafeAreaInsetsContext,
  SafeAreaProvider,
  useSafeAreaInsets,
} from 'react-native-safe-area-context';

// The same values as in public/index.html: a wide window shows the app in a column of a phone's width
const WIDE_WINDOW = 520;
const COLUMN_WIDTH = 430;

/** In place of a phone's status bar and home indicator. */
const columnInsets = { top: 16, bottom: 8, left: 0, right: 0 };

export function AppFrame({ children }: { children: ReactNode }) {
  return (
    <SafeAreaProvider>
      <Insets>{children}</Insets>
    </SafeAreaProvider>
  );
}

function Insets({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const isColumn = useWindowDimensions().width >= WIDE_WINDOW;
  return (
    <SafeAreaInsetsContext value={isColumn ? columnInsets : insets}>
      {children}
    </SafeAreaInsetsContext>
  );
}

export function useAppWidth(): number {
  const { width } = useWindowDimensions();
  return width >= WIDE_WINDOW ? COLUMN_WIDTH : width;
}
