import { StyleSheet, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { spacing } from '@/theme/tokens';

interface MovedNameProps {
  name: string;
  /** What was taken for the name's address. */
  address: string;
  /** Absent when nobody has the name. */
  movedTo?: string;
  /** What a button does with the address on it. */
  action: 'Pay' | 'Write to' | 'Use';
  choices?: string[];
  onChoose: (address: string) => void;
}

/** A name and the address that it came with no longer belong together: people say which one they mean. */
export function MovedName(props: MovedNameProps) {
  const { name, address, movedTo, action, onChoose } = props;
  const { choices = movedTo ? [address, movedTo] : [address] } = props;
  const explanation = movedTo
    ? `${name} belongs to ${formatAddress(movedTo)}, not to ${formatAddress(address)}.`
    : `${name} is not the registered name of ${formatAddress(address)}.`;
  return (
    <View style={styles.notice}>
      <Note icon="warning" color="warning">
        {`${explanation} Ask them which address is right.`}
      </Note>
      {choices.map((choice) => (
        <GlassButton
          key={choice}
          size="sm"
          variant="secondary"
          label={`${action} ${formatAddress(choice)}`}
          onPress={() => onChoose(choice)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ notice: { gap: spacing.sm } });
