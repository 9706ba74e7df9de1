import { Pressable } from 'react-native';
import { Icon, type IconName } from '@/components/ui/Icon';

/** A button with an icon at the end of a text field. */
export const InputIconButton = ({
  icon,
  label,
  size,
  color,
  onPress,
}: {
  icon: IconName;
  label: string;
  size: number;
  color: string;
  onPress: () => void;
}) => (
  <Pressable accessibilityRole="button" accessibilityLabel={label} hitSlop={12} onPress={onPress}>
    <Icon name={icon} size={size} color={color} />
  </Pressable>
);
