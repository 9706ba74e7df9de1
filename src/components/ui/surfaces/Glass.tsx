import { StyleSheet, View } from 'react-native';
import type { GlassVariant } from '@/theme/theme';
import { useTheme } from '@/theme/useTheme';
import { SafeBlurView } from './SafeBlurView';

interface GlassProps {
  variant?: GlassVariant;
  borderRadius?: number;
}

/** Fills its parent. Texts in front of it are readable on every background picture, which it blurs. */
export function Glass({ variant = 'medium', borderRadius }: GlassProps) {
  const { theme } = useTheme();
  const style = [styles.layer, { borderRadius }];
  if (!theme.backgroundImageUrl)
    return <View style={[style, { backgroundColor: theme.colors.glassBackground }]} />;
  const { blur, backgroundColor } = theme.glass[variant];
  return (
    <>
      <SafeBlurView intensity={blur} tint={theme.mode} style={style} />
      <View style={[style, { backgroundColor }]} />
    </>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
