import { type ReactNode, createContext, use, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { createStore, useStore } from 'zustand';

const countSheets = () => createStore(() => ({ count: 0 }));
const OpenSheets = createContext(countSheets());

/** Counts a sheet among the open ones while it is up. */
export function useCoverScreens(isUp: boolean): void {
  const openSheets = use(OpenSheets);
  useEffect(() => {
    if (!isUp) return;
    openSheets.setState(({ count }) => ({ count: count + 1 }));
    return () => openSheets.setState(({ count }) => ({ count: count - 1 }));
  }, [isUp, openSheets]);
}

/**
 * Everything that the sheets opened in it cover. Neither keyboard nor screen reader gets there while one is
 * up. Sheets with a provider of their own need one of these inside it.
 */
export function BehindSheets({ children }: { children: ReactNode }) {
  const [openSheets] = useState(countSheets);
  const isCovered = useStore(openSheets, ({ count }) => count > 0);
  const webOnly = { inert: isCovered };
  return (
    <OpenSheets value={openSheets}>
      <View
        style={styles.fill}
        aria-hidden={isCovered}
        importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
        {...webOnly}
      >
        {children}
      </View>
    </OpenSheets>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
