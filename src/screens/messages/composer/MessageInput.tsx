import { type ComponentRef, useRef, useState } from 'react';
import { ActivityIndicator, Keyboard, StyleSheet, Text, type TextInput, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { InputIconButton } from '@/components/ui/inputs/InputIconButton';
import { RoundButton } from '@/components/ui/buttons/RoundButton';
import { MAX_MESSAGE_BYTES, messageBytes } from '@/services/model/messagingConstants';
import { messageFeeText } from '@/screens/messages/shared/messageFeeText';
import type { useDraft } from '@/stores/messages/drafts';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { EmojiPicker } from './EmojiPicker';
import { MessageField } from './MessageField';

interface MessageInputProps {
  draft: ReturnType<typeof useDraft>;
  /** The name of the sending account. Absent if the wallet has no other account. */
  senderName?: string;
  /** If it rejects, the text is put back into the field. */
  onSend: (text: string) => Promise<void>;
  isSending: boolean;
  disabled?: boolean;
  onInfoPress: () => void;
  placeholder?: string;
}

/** The field for a new message, with its fee, an emoji picker and the button to send it. */
export function MessageInput(props: MessageInputProps) {
  const { draft, senderName, onSend, isSending, disabled = false, onInfoPress } = props;
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  const { text, change } = draft;
  const message = text.trim();
  const bytes = messageBytes(message);
  const canSend = bytes > 0 && bytes <= MAX_MESSAGE_BYTES && !isSending && !disabled;

  function send(): void {
    change(() => '');
    setIsPickerOpen(false);
    onSend(message).catch(() => change((typedSince) => message + typedSince));
  }

  function togglePicker(): void {
    if (isPickerOpen) field.current?.focus();
    else Keyboard.dismiss();
    setIsPickerOpen(!isPickerOpen);
  }

  return (
    <View style={styles.composer}>
      <View style={styles.fee}>
        <Text numberOfLines={2} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.feeText}>
          Each message costs {messageFeeText()}
          {senderName && ` · from ${senderName}`}
        </Text>
        <InputIconButton
          icon="information-circle-outline"
          label="How messaging works"
          size={16}
          color={colors.textSecondary}
          onPress={onInfoPress}
        />
      </View>
      <View style={styles.row}>
        <RoundButton
          label={isPickerOpen ? 'Show keyboard' : 'Show emoji'}
          disabled={disabled}
          onPress={togglePicker}
        >
          <Icon
            name={isPickerOpen ? 'keypad-outline' : 'happy-outline'}
            size={26}
            color={isPickerOpen ? colors.primary : colors.textMuted}
          />
        </RoundButton>
        <MessageField
          ref={field}
          bytes={bytes}
          value={text}
          placeholder={disabled ? '' : (props.placeholder ?? 'Type a message...')}
          editable={!disabled}
          onChangeText={(typed) => change(() => typed)}
          onFocus={() => setIsPickerOpen(false)}
        />
        <RoundButton
          label="Send message"
          disabled={!canSend}
          backgroundColor={canSend ? colors.buttonBackground : colors.surface}
          onPress={send}
        >
          {isSending ? (
            <ActivityIndicator color={colors.primary} aria-hidden />
          ) : (
            <Icon name="send" size={20} color={canSend ? colors.buttonText : colors.textMuted} />
          )}
        </RoundButton>
      </View>
      {isPickerOpen && <EmojiPicker onPick={(emoji) => change((before) => before + emoji)} />}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    composer: {
      gap: spacing.sm,
      padding: spacing.sm,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
    fee: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.xs },
    feeText: {
      ...typography.caption,
      flexShrink: 1,
      textAlign: 'center',
      color: colors.textSecondary,
    },
    row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.xs },
  });
