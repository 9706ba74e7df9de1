/*
 * Draws one link as a round icon button and hands its address to the system when pressed.
 */
import * as Linking from 'expo-linking';
import { Pressable, StyleSheet } from 'react-native';
import { useThemeColors } from '@/theme/useTheme';
import { Icon } from '@/components/ui/Icon';
import { getSocialIcon, type SocialLink } from './socialLinks';

/**
 * With the `hitSlop` of 4 on each side, the touch area is 44 points wide and high.
 */
const SIZE = 36;

export function SocialLinkButton({ platform, url }: SocialLink) {
  const colors = useThemeColors();
  // Some icons, such as GitHub's, come without a colour and take the theme's text colour.
  const { icon, color = colors.text } = getSocialIcon(platform);
  // A rejected `openURL` is only logged; without the catch it would be an unhandled rejection.
  const open = () =>
    Linking.openURL(url).catch((error) => console.error('Failed to open URL:', error));
  return (
    <Pressable
      accessibilityRole="link"
      accessibilityLabel={platform.replace(/^com\./, '')}
      hitSlop={4}
      onPress={open}
      style={({ pressed }) => [
        styles.button,
        { backgroundColor: colors.glassBackground, borderColor: color },
        pressed && styles.pressed,
      ]}
    >
      <Icon name={icon} size={18} color={color} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.6 },
});
