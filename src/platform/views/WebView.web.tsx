import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import type { WebViewProps } from 'react-native-webview';

/** An inline frame. It can't ask before following a link, so the browser's sandbox keeps it in place. */
export function WebView({ source, style, onLoadStart, onLoadEnd }: WebViewProps) {
  const uri = source && 'uri' in source ? source.uri : undefined;
  const html = source && 'html' in source ? source.html : undefined;
  const started = useRef(onLoadStart);
  useEffect(() => started.current?.({ nativeEvent: { url: uri ?? '' } } as never), [uri]);
  return (
    <iframe
      title="Web page"
      src={uri}
      srcDoc={html}
      onLoad={() => onLoadEnd?.({ nativeEvent: { url: uri ?? '' } } as never)}
      sandbox="allow-scripts allow-forms allow-popups"
      style={{ border: 0, flex: 1, width: '100%', ...(StyleSheet.flatten(style) as object) }}
    />
  );
}
