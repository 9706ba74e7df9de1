import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import type { WebViewProps } from 'react-native-webview';

/** An inline frame. It can't ask before following a link, so the browser's sandbox keeps it in place. */
export function WebView(props: WebViewProps) {
  const { source, style, onLoadStart, onLoadEnd, onShouldStartLoadWithRequest } = props;
  const uri = source && 'uri' in source ? source.uri : undefined;
  const html = source && 'html' in source ? source.html : undefined;
  const started = useRef(onLoadStart);
  useEffect(() => started.current?.({ nativeEvent: { url: uri ?? '' } } as never), [uri]);
  const frame = useRef<HTMLIFrameElement>(null);
  // On a phone any page can open a link of the app's schemes. A frame asks for that with a message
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
      style={{ border: 0, flex: 1, width: '100%', ...(StyleSheet.flatten(style) as object) }}
    />
  );
}
