import { Image, type ImageProps } from 'expo-image';
import { type ReactNode, useEffect } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { useIsNetworkDisabled } from '@/platform/http/offline';
import { useFailureState } from '@/platform/http/reconnections';
import { MAX_PICTURE_BYTES } from '@/platform/pictures/maxPictureBytes';

/** Sources that are not requested again until the app restarts. */
const tooLarge = new Set<unknown>();

interface RemotePictureProps extends ImageProps {
  /** Shown if there is no picture or it can't be loaded. */
  fallback?: ReactNode;
}

/**
 * A picture from an untrusted URL: anybody can send an NFT. The phone decodes it at the size of its view, whatever
 * its own size, and cancels the download if it exceeds `MAX_PICTURE_BYTES`. `onError` is called then.
 */
export function RemotePicture({ source, style, fallback, onError, ...props }: RemotePictureProps) {
  const isOffline = useIsNetworkDisabled();
  const [broken, setBroken] = useFailureState<ImageProps['source']>(undefined);
  const isTooLarge = Boolean(source) && tooLarge.has(source);
  const reportTooLarge = useStableCallback(() => onError?.({ error: 'The picture is too large' }));
  useEffect(() => {
    if (isTooLarge) reportTooLarge();
  }, [isTooLarge, reportTooLarge]);

  // Unmounting the image is the only way to cancel its download
  if (!source || source === broken || isTooLarge || isOffline)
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
