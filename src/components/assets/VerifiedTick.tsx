import { Text } from 'react-native';

import { Icon } from '@/components/ui/Icon';

/**
 * The mark behind the name of a verified token. In a button that has a label, the label must say it too. It is a text, as
 * Android's screen reader would stop at a view inside the button.
 */
export const VerifiedTick = ({ color }: { color: string }) => (
  <Text role="img" accessibilityLabel="Verified">
    <Icon name="checkmark-circle" size={16} color={color} />
  </Text>
);
