import { type ComponentRef, use, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WebViewProps } from 'react-native-webview';
import { LiveText } from '@/components/ui/content/LiveText';
import { IsCovered } from '@/components/hooks/IsCovered';
import { useVisibility } from '@/components/hooks/useVisibility';
import { useBackToClose } from '@/platform/input/backToClose';
import { followLink } from '@/platform/links/followLink';
import { WebView } from '@/platform/views/WebView';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useTheme } from '@/theme/useTheme';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Icon, type IconName } from '@/components/ui/Icon';
import { usePageProcess } from './usePageProcess';
import { AllowedOrigins, type NavigationRequest } from './webNavigation';

interface Props extends WebViewProps {
  loadingIcon?: IconName;
  loadingText?: string;
  showLoadingOnlyOnce?: boolean;
  showDefaultErrorAlert?: boolean;
  onLoadError?: (description: string) => void;
}

/** A web view that only loads pages of allowed sites. Other links open outside of it. */
export function ThemedWebView(props: Props) {
  const { id, state, onEnd, restart } = usePageProcess();
  if (state === 'ended') return null;
  if (state === 'crashed') {
    return (
      <PageNotice icon="alert-circle-outline" text="This page stopped working." onRetry={restart} />
    );
  }
  return <Page key={id} {...props} onEnd={onEnd} />;
}

function Page({
  loadingIcon = 'globe-outline',
  loadingText = 'Loading...',
  showLoadingOnlyOnce = false,
  showDefaultErrorAlert = true,
  onLoadError,
  onLoadStart,
  onLoadEnd,
  onError,
  onShouldStartLoadWithRequest,
  onEnd,
  style,
  ...webView
}: Props & { onEnd: () => void }) {
  const { colors, spacing, typography } = useTheme().theme;
  const [loading, setLoading] = useState(true);
  const [loadedOnce, setLoadedOnce] = useState(false);
  const [origins] = useState(() => new AllowedOrigins());
  const { isVisible } = useVisibility();
  const source = webView.source;
  const sourceUri = source && 'uri' in source ? source.uri : undefined;
  origins.add(sourceUri);

  const shouldLoad = (request: NavigationRequest) => {
    const decision = onShouldStartLoadWithRequest?.(request as never);
    if (origins.allows(request, sourceUri, decision)) return true;
    // A page that isn't visible must not open anything, as the user can't have pressed a link
    if (decision !== false && request.url && isVisible) {
      followLink(request.url).catch((error) =>
        console.warn('[ThemedWebView] Failed to open external URL:', error),
      );
    }
    return false;
  };

  /**
   * Android doesn't ask before it sends a form, and waits only a quarter of a second for an answer. Another site could then
   * pass for the wallet, as no address is shown.
   */
  const isForeign = ({ nativeEvent: { url } }: { nativeEvent: { url: string } }) =>
    !!url && !origins.allows({ url }, sourceUri);

  const page = useRef<ComponentRef<typeof WebView>>(null);
  const [canGoBack, setCanGoBack] = useState(false);
  const isCovered = use(IsCovered);
  useBackToClose(canGoBack && isVisible && !isCovered, () => page.current?.goBack());

  const onLoaded = () => {
    origins.loadEnded();
    setLoading(false);
    setLoadedOnce(true);
  };

  return (
    <View style={styles.fill}>
      <WebView
        {...webView}
        ref={page}
        geolocationEnabled={false} // Android would tell any page where the phone is if the app may know it
        onNavigationStateChange={(state) => setCanGoBack(state.canGoBack)}
        originWhitelist={['*']} // otherwise `shouldLoad` isn't called for links with other schemes
        style={[styles.fill, style, loading && styles.hidden]}
        onContentProcessDidTerminate={onEnd}
        onRenderProcessGone={onEnd}
        onLoadStart={(event) => {
          if (isForeign(event)) return onEnd();
          origins.loadStarted(event.nativeEvent.url);
          if (!(showLoadingOnlyOnce && loadedOnce)) setLoading(true);
          onLoadStart?.(event);
        }}
        onLoadEnd={(event) => {
          onLoaded();
          onLoadEnd?.(event);
        }}
        onError={(event) => {
          if (isForeign(event)) return onEnd(); // a link for another app
          setLoading(false);
          const description = event.nativeEvent.description || 'Unknown error';
          onLoadError?.(description);
          if (showDefaultErrorAlert) {
            showDialog('Loading Error', `Unable to load page: ${description}`, [{ text: 'OK' }]);
          }
          onError?.(event);
        }}
        onShouldStartLoadWithRequest={shouldLoad}
      />
      {loading && (
        <View style={[styles.overlay, { backgroundColor: colors.background, gap: spacing.md }]}>
          <Icon name={loadingIcon} size={50} color={colors.textSecondary} />
          <LiveText style={[typography.body as object, { color: colors.textSecondary }]}>
            {loadingText}
          </LiveText>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  overlay: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  // Moved off the screen until the page has loaded, as it must stay mounted to load
  hidden: { position: 'absolute', top: -1000, opacity: 0 },
});
