import { StyleSheet, Text, View } from 'react-native';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { RemotePicture } from '@/components/ui/RemotePicture';

const size = 40;

/** The avatar of a name or, if there is none, its first letter. */
export function NamePicture({ name, avatar }: { name: string; avatar?: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.disc} aria-hidden importantForAccessibility="no-hide-descendants">
      <RemotePicture
        source={avatar}
        style={styles.picture}
        contentFit="cover"
        fallback={<Text style={styles.letter}>{name.charAt(0).toUpperCase()}</Text>}
      />
    </View>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    disc: {
      width: size,
      height: size,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: size / 2,
      overflow: 'hidden',
      backgroundColor: withAlpha(colors.primary, 0.12),
    },
    picture: { width: size, height: size },
    letter: { ...typography.body, fontWeight: '600', color: colors.primary },
  });
