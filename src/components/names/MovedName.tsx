import { StyleSheet, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { spacing } from '@/theme/tokens';

interface MovedNameProps {
  name: string;
  /** The address that was saved or given with the name. */
  address: string;
  /** The address that the name belongs to. Undefined if the name is not registered. */
  movedTo?: string;
  /** The first word on the buttons. */
  action: 'Pay' | 'Write to' | 'Use';
  choices?: string[];
  onChoose: (address: string) => void;
}

/** Warns that a name doesn't belong to the address it came with, and lets the user choose the address. */
export function MovedName(props: MovedNameProps) {
  const { name, address, movedTo, action, onChoose } = props;
  const { choices = movedTo ? [address, movedTo] : [address] } = props;
  const explanation = movedTo
    ? `${name} belongs to ${formatAddress(movedTo)}, not to ${formatAddress(address)}.`
    : `${name} is not the registered name of ${formatAddress(address)}.`;
  return (
    <View style={styles.notice}>
      <Note isLive icon="warning" color="warning">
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
