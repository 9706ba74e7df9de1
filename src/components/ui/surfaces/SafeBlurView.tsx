import { BlurView, type BlurViewProps } from 'expo-blur';
import { createContext, useContext, type ComponentRef, type RefObject } from 'react';
import { Platform, type View } from 'react-native';

/** Android must know which view to blur: the nearest `NFTBackground` provides it. */
export const BlurTarget = createContext<RefObject<ComponentRef<typeof View> | null> | null>(null);

export function SafeBlurView({ intensity = 10, tint = 'light', ...rest }: BlurViewProps) {
  const target = useContext(BlurTarget);
  const android =
    Platform.OS === 'android' && target
      ? ({ blurMethod: 'dimezisBlurView', blurTarget: target } as const)
      : {};
  return <BlurView intensity={intensity} tint={tint} {...android} {...rest} />;
}
