import { StyleSheet } from 'react-native';

import { CountBadge } from '@/components/ui/content/CountBadge';
import { Icon } from '@/components/ui/Icon';
import { RoundButton } from '@/components/ui/buttons/RoundButton';
import {
  useHiddenThreadsCount,
  useMessagesStore,
  useShowHiddenThreads,
} from '@/stores/messagesStore';
import { useThemeColors } from '@/theme/useTheme';

export function InboxActions({ onNewMessage }: { onNewMessage: () => void }) {
  const colors = useThemeColors();
  const hiddenCount = useHiddenThreadsCount();
  const showsHidden = useShowHiddenThreads();
  const toggle = useMessagesStore((state) => state.toggleShowHiddenThreads);
  return (
    <>
      {/* Also shown if no conversation is hidden any more, because it is the only way back to "Messages" */}
      {showsHidden ? (
        <RoundButton label="Put hidden conversations away" onPress={toggle}>
          <Icon name="eye" size={24} color={colors.primary} />
        </RoundButton>
      ) : (
        hiddenCount > 0 && (
          <RoundButton label={`Show hidden conversations, ${hiddenCount}`} onPress={toggle}>
            <Icon name="eye-off-outline" size={24} color={colors.textMuted} />
            <CountBadge count={hiddenCount} style={styles.badge} />
          </RoundButton>
        )
      )}
      <RoundButton
        label="Write a new message"
        backgroundColor={colors.buttonBackground}
        onPress={onNewMessage}
      >
        <Icon name="create-outline" size={22} color={colors.buttonText} />
      </RoundButton>
    </>
  );
}

const styles = StyleSheet.create({ badge: { position: 'absolute', top: -2, right: -2 } });
