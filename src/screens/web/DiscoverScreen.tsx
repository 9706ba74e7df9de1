import { StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { ThemedWebView } from '@/components/web/ThemedWebView';
import { endpoints } from '@/platform/environment';
import { useTheme } from '@/theme/useTheme';

const getDiscoverUrl = (theme: string) =>
  `${endpoints.discover}?${new URLSearchParams({ theme, os: 'android' })}`;

export function DiscoverScreen() {
  const { theme } = useTheme();
  return (
    <SafeAreaView
      edges={['top']}
      style={[styles.fill, { backgroundColor: theme.colors.background }]}
    >
      <ThemedWebView
        source={{ uri: getDiscoverUrl(theme.mode) }}
        loadingText="Loading Discover..."
        showLoadingOnlyOnce // on Android a page's pushState starts a load that never ends
        onLoadError={(description) => console.error('Discover page loading error:', description)}
        javaScriptEnabled
        domStorageEnabled
        allowsInlineMediaPlayback
        mediaPlaybackRequiresUserAction={false}
      />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
