import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import type { WebViewProps } from 'react-native-webview';

/**
 * As on a phone, the system's colours are behind the page: if the theme of the app were, the text of a page that follows
 * the system could be unreadable.
 */
const page = { border: 0, flex: 1, width: '100%', colorScheme: 'light dark', background: 'Canvas' };

/** An iframe. It can't ask the app before it follows a link, so the sandbox prevents it from navigating the page. */
export function WebView(props: WebViewProps) {
  const { source, style, onLoadStart, onLoadEnd, onShouldStartLoadWithRequest } = props;
  const uri = source && 'uri' in source ? source.uri : undefined;
  const html = source && 'html' in source ? source.html : undefined;
  const started = useRef(onLoadStart);
  useEffect(() => started.current?.({ nativeEvent: { url: uri ?? '' } } as never), [uri]);
  const frame = useRef<HTMLIFrameElement>(null);
  // On a phone any web page can open links with the app's URL schemes. Here the page sends a message instead
  useEffect(() => {
    const follow = ({ source: sender, data }: MessageEvent) => {
      if (sender !== frame.current?.contentWindow || typeof data?.openLink !== 'string') return;
      const url = data.openLink;
      onShouldStartLoadWithRequest?.({ url, isTopFrame: true, mainDocumentURL: url } as never);
    };
    window.addEventListener('message', follow);
    return () => window.removeEventListener('message', follow);
  }, [onShouldStartLoadWithRequest]);
  return (
    <iframe
      ref={frame}
      title="Web page"
      src={uri}
      srcDoc={html}
      onLoad={() => onLoadEnd?.({ nativeEvent: { url: uri ?? '' } } as never)}
      sandbox="allow-scripts allow-forms allow-popups"
      style={{ ...page, ...(StyleSheet.flatten(style) as object) }}
    />
  );
}
