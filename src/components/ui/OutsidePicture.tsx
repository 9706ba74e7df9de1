import { Image, type ImageProps } from 'expo-image';
import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { useIsNetworkDisabled } from '@/platform/http/offline';
import { MAX_PICTURE_BYTES } from '@/platform/pictures/maxPictureBytes';

/** Not asked for again until the next start. */
const tooLarge = new Set<unknown>();

interface OutsidePictureProps extends ImageProps {
  /** Stands for a picture that isn't there or doesn't load. */
  fallback?: ReactNode;
}

/**
 * A picture that a stranger may have chosen, as anybody can send an NFT. However large it is, the phone decodes it
 * at the size of its view, and stops downloading it at some point: then `onError` is called.
 */
export function OutsidePicture({
  source,
  style,
  fallback,
  onError,
  ...props
}: OutsidePictureProps) {
  const isOffline = useIsNetworkDisabled();
  const [broken, setBroken] = useState<ImageProps['source']>();
  const isRefused = Boolean(source) && tooLarge.has(source);
  const report = useStableCallback(() => onError?.({ error: 'The picture is too large' }));
  useEffect(() => {
    if (isRefused) report();
  }, [isRefused, report]);

  // Only an image that has gone ends its download
  if (!source || source === broken || isRefused || isOffline)
    return fallback ?? <View style={style as StyleProp<ViewStyle>} />;
  return (
    <Image
      {...props}
      source={source}
      style={style}
      enforceEarlyResizing
      onError={(event) => {
        setBroken(source);
        onError?.(event);
      }}
      onProgress={({ loaded, total }) => {
        if (Math.max(loaded, total) <= MAX_PICTURE_BYTES) return;
        tooLarge.add(source);
        setBroken(source);
      }}
    />
  );
}
