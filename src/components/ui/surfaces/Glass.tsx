import { use } from 'react';
import { StyleSheet, View } from 'react-native';
import type { GlassVariant } from '@/theme/theme';
import { useTheme } from '@/theme/useTheme';
import { IsOnSurface } from './IsOnSurface';
import { SafeBlurView } from './SafeBlurView';

interface GlassProps {
  variant?: GlassVariant;
  borderRadius?: number;
}

/** Fills its parent. Texts in front of it are readable on every background picture, which it blurs. */
export function Glass({ variant = 'medium', borderRadius }: GlassProps) {
  const { mode, colors, glass, backgroundImageUrl } = useTheme().theme;
  const isOnSurface = use(IsOnSurface);
  const style = [styles.layer, { borderRadius }];
  if (!backgroundImageUrl || isOnSurface) {
    // What is behind a surface is blurred already, and a second layer of the same colour would hardly be seen
    const backgroundColor = backgroundImageUrl ? colors.inputBackground : colors.glassBackground;
    return <View style={[style, { backgroundColor }]} />;
  }
  const { blur, backgroundColor } = glass[variant];
  return (
    <>
      <SafeBlurView intensity={blur} tint={mode} style={style} />
      <View style={[style, { backgroundColor }]} />
    </>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
