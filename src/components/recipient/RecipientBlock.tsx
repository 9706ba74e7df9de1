import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Icon } from '@/components/ui/Icon';
import { NOT_THEIR_NAME } from '@/services/friends/friend';
import type { AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AccountRecipientModal } from './AccountRecipientModal';
import { MovedName } from '@/components/names/MovedName';
import { FormBlock } from '@/components/form/FormBlock';
import { NamePicture } from './NamePicture';
import { pickedRecipient, type RecipientField } from './recipient';
import { RecipientRow } from './RecipientRow';
import { RecipientStatus } from './RecipientStatus';
import { useNameSuggestions } from './useNameSuggestions';
import type { Recipient } from './useRecipient';

/** The text counts as finished after so long without a key: who enters the recipient last never leaves the field. */
const PAUSE_MS = 3000;

interface RecipientBlockProps {
  title: string;
  placeholder: string;
  field: RecipientField;
  recipient: Recipient;
  networkId: NetworkId;
  /** Isn't offered as the recipient. Default: the active account. */
  payer?: AccountRecord | null;
  onChange: (field: RecipientField) => void;
  /** Adds a button for the scanner. */
  onScan?: () => void;
  disabled: boolean;
}

export function RecipientBlock({
  title,
  placeholder,
  field,
  recipient,
  networkId,
  payer,
  onChange,
  onScan,
  disabled,
}: RecipientBlockProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const [isFocused, setIsFocused] = useState(false);
  const [finishedText, setFinishedText] = useState(field.text);
  const [isPickerVisible, setIsPickerVisible] = useState(false);
  const suggestions = useNameSuggestions(field.known ? undefined : recipient, networkId);
  const isChoosing = suggestions.names.length > 0;
  const isEditing = isFocused && (isChoosing || field.text !== finishedText);

  useEffect(() => {
    const timer = setTimeout(setFinishedText, PAUSE_MS, field.text);
    return () => clearTimeout(timer);
  }, [field.text]);

  return (
    <FormBlock title={title}>
      <View style={styles.row}>
        <View style={styles.field}>
          <GlassInput
            accessibilityLabel={title}
            placeholder={placeholder}
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            editable={!disabled}
            error={!!recipient.error && !isEditing}
            clearButton
            value={field.text}
            onChangeText={(text) => onChange({ text })}
            onFocus={() => setIsFocused(true)}
            onBlur={() => setIsFocused(false)}
          />
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Choose an account or a friend"
          disabled={disabled}
          onPress={() => setIsPickerVisible(true)}
          style={({ pressed }) => [styles.picker, (pressed || disabled) && styles.dimmed]}
        >
          <Icon name="people-outline" size={22} color={colors.primary} />
        </Pressable>
        {onScan && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Scan the recipient's QR code"
            disabled={disabled}
            onPress={onScan}
            style={({ pressed }) => [styles.picker, (pressed || disabled) && styles.dimmed]}
          >
            <Icon name="qr-code-outline" size={22} color={colors.primary} />
          </Pressable>
        )}
      </View>
      <RecipientStatus
        recipient={recipient}
        isSearching={suggestions.isSearching}
        isEditing={isEditing}
      />
      {recipient.moved && (
        <MovedName
          {...recipient.moved}
          action="Pay"
          onChoose={(address) => onChange({ text: address })}
        />
      )}
      {suggestions.names.map(({ name, address, avatar, hasLostName }) => (
        <RecipientRow
          key={address}
          picture={<NamePicture name={name} avatar={avatar} />}
          title={name}
          address={address}
          caption={hasLostName && NOT_THEIR_NAME}
          onPress={() => onChange({ text: name, known: { address, name } })}
        />
      ))}
      <AccountRecipientModal
        isVisible={isPickerVisible}
        payer={payer}
        onClose={() => setIsPickerVisible(false)}
        onAccountSelect={(...picked) => onChange(pickedRecipient(...picked))}
      />
    </FormBlock>
  );
}

const createStyles = ({ colors, spacing, borderRadius }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    field: { flex: 1 },
    picker: {
      width: 48,
      height: 48,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.lg,
      borderWidth: 1,
      borderColor: colors.inputBorder,
      backgroundColor: colors.inputBackground,
    },
    dimmed: { opacity: 0.5 },
  });
