/*
 * Shows the Discover page for the current theme, or a notice with a retry button while
 * `isUnavailable` is set. Load errors and HTTP statuses from 500 set the flag; the button, a new
 * focus and the availability checks clear it through `load`. Clearing it mounts a new web view,
 * which requests the page again.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { ThemedWebView } from '@/components/web/ThemedWebView';
import { endpoints } from '@/platform/environment';
import { useTheme } from '@/theme/useTheme';
import { useRetryWhenAvailable } from './useRetryWhenAvailable';

/**
 * The mode "dark" gives the query `theme=dark&os=android`.
 */
const getDiscoverUrl = (theme: string) =>
  `${endpoints.discover}?${new URLSearchParams({ theme, os: 'android' })}`;

export function DiscoverScreen() {
  const { theme } = useTheme();
  const url = getDiscoverUrl(theme.mode);
  const [isUnavailable, setIsUnavailable] = useState(false);
  // Must keep its identity: `useFocusEffect` runs again when its callback changes, so a new
  // function per render would clear the flag as soon as an error had set it.
  const load = useCallback(() => setIsUnavailable(false), []);
  useFocusEffect(load);
  useRetryWhenAvailable(url, isUnavailable, load);

  return (
    <SafeAreaView
      edges={['top']}
      style={[styles.fill, { backgroundColor: theme.colors.background }]}
    >
      {isUnavailable ? (
        <PageNotice
          icon="cloud-offline-outline"
          text="Discover can't be reached right now."
          onRetry={load}
        />
      ) : (
        <ThemedWebView
          key={url} // otherwise the back button would return to the page in another theme
          source={{ uri: url }}
          loadingText="Loading Discover..."
          showLoadingOnlyOnce // on Android, `pushState` in a page starts a loading event that never ends
          showDefaultErrorAlert={false}
          onLoadError={(description) => {
            console.error('Discover page loading error:', description);
            setIsUnavailable(true);
          }}
          onHttpError={({ nativeEvent }) => setIsUnavailable(nativeEvent.statusCode >= 500)}
          javaScriptEnabled
          domStorageEnabled
          allowsInlineMediaPlayback
          mediaPlaybackRequiresUserAction={false}
        />
      )}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
