import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Icon } from '@/components/ui/Icon';
import type { RouteParamList } from '@/navigation/routes';
import type { NetworkId } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AccountRecipientModal } from '@/components/recipient/AccountRecipientModal';
import { FormBlock } from '@/components/form/FormBlock';
import { NamePicture } from '@/components/recipient/NamePicture';
import { pickedRecipient, type RecipientField } from '@/components/recipient/recipient';
import { RecipientRow } from '@/components/recipient/RecipientRow';
import { RecipientStatus } from '@/components/recipient/RecipientStatus';
import { useNameSuggestions } from '@/components/recipient/useNameSuggestions';
import type { Recipient } from '@/components/recipient/useRecipient';

interface RecipientBlockProps {
  field: RecipientField;
  recipient: Recipient;
  networkId: NetworkId;
  onChange: (field: RecipientField) => void;
  disabled: boolean;
}

const title = 'Recipient Address or Name';

export function RecipientBlock({
  field,
  recipient,
  networkId,
  onChange,
  disabled,
}: RecipientBlockProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const [isFocused, setIsFocused] = useState(false);
  const [isPickerVisible, setIsPickerVisible] = useState(false);
  const suggestions = useNameSuggestions(recipient, networkId);
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const scan = () => {
    const isInNfts = navigation.getState().routeNames.includes('NFTMain');
    navigation.navigate('QRScanner', { tab: isInNfts ? 'NFTs' : 'Home' });
  };

  return (
    <FormBlock title={title}>
      <View style={styles.row}>
        <View style={styles.field}>
          <GlassInput
            accessibilityLabel={title}
            placeholder="Enter address"
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            editable={!disabled}
            error={!!recipient.error && !isFocused}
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
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Scan the recipient's QR code"
          disabled={disabled}
          onPress={scan}
          style={({ pressed }) => [styles.picker, (pressed || disabled) && styles.dimmed]}
        >
          <Icon name="qr-code-outline" size={22} color={colors.primary} />
        </Pressable>
      </View>
      <RecipientStatus
        recipient={recipient}
        isSearching={suggestions.isSearching}
        isEditing={isFocused}
      />
      {suggestions.names.map(({ name, address, avatar }) => (
        <RecipientRow
          key={address}
          picture={<NamePicture name={name} avatar={avatar} />}
          title={name}
          address={address}
          onPress={() => onChange({ text: name, known: { address, name } })}
        />
      ))}
      <AccountRecipientModal
        isVisible={isPickerVisible}
        onClose={() => setIsPickerVisible(false)}
        onAccountSelect={(address, label) => onChange(pickedRecipient(address, label))}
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
