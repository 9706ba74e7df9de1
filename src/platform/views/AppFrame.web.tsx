import type { ReactNode } from 'react';
import { useWindowDimensions } from 'react-native';
import {
  SafeAreaInsetsContext,
  SafeAreaProvider,
  useSafeAreaInsets,
} from 'react-native-safe-area-context';

// As in public/index.html
const WIDE_WINDOW = 520;
const COLUMN = 430;

/** A window has no status bar to keep the header from its edge. */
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
  return width >= WIDE_WINDOW ? COLUMN : width;
}
