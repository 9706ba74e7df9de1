import { type RouteProp, StackActions, useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { MovedName } from '@/components/names/MovedName';
import { useMenuButtonOverlap } from '@/components/shell/menuButton';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import { PageNotice } from '@/components/ui/content/PageNotice';
import type { RouteParamList } from '@/navigation/routes';
import { KeyboardAvoidingView } from '@/platform/input/keyboard';
import { MessageInput } from '@/screens/messages/composer/MessageInput';
import { MessagingInfoModal } from '@/screens/messages/composer/MessagingInfoModal';
import { LoadFailure } from '@/screens/messages/shared/LoadFailure';
import { findFriendByName, findFriendByAddress } from '@/services/friends/friend';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { useFriendsStore } from '@/stores/friendsStore';
import { spacing } from '@/theme/tokens';
import { useThemeColors } from '@/theme/useTheme';
import { ChatBanners } from './ChatBanners';
import { MessageList } from './MessageList';
import { useChat } from './useChat';
import { RemotePicture } from '@/components/ui/RemotePicture';

export function ChatScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'Chat'>>();
  // A notification can change the parameters of an open chat to another friend
  return <Chat key={params.friendAddress} {...params} />;
}

function Chat({ friendAddress, friendIlumoName }: RouteParamList['Chat']) {
  const navigation = useNavigation();
  const colors = useThemeColors();
  const chat = useChat(friendAddress);
  const friends = useFriendsStore((state) => state.friends);
  const friend = findFriendByAddress(friends, friendAddress);
  // If a friend with this name has another address, the name has moved since the chat was opened
  const givenName = findFriendByName(friends, friendIlumoName ?? '') ? undefined : friendIlumoName;
  const title = friend?.ilumoName ?? givenName ?? formatAddress(friendAddress);
  const [isInfoShown, setIsInfoShown] = useState(false);
  const clearance = useMenuButtonOverlap();

  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={-clearance}
      style={[styles.fill, { backgroundColor: colors.background }]}
    >
      {friend?.avatar && (
        <View aria-hidden style={styles.backdrop}>
          <RemotePicture source={friend.avatar} blurRadius={30} style={styles.fill} />
        </View>
      )}
      <View style={styles.fill}>
        {/* The friend's picture would otherwise be a coloured strip behind the clock */}
        <SafeAreaView edges={['top']} style={{ backgroundColor: colors.background }}>
          <UniversalHeader
            title={title}
            subtitle={friend && formatAddress(friendAddress)}
            showBackButton
            showBorder
            onBackPress={() => navigation.goBack()}
            showAccountSelector={false}
          />
        </SafeAreaView>
        <ChatBanners title={title} {...chat} />
        {chat.movedName && (
          <View style={styles.movedName}>
            <MovedName
              {...chat.movedName}
              action="Write to"
              onChoose={(address) =>
                address === friendAddress
                  ? chat.keepAddress()
                  : navigation.dispatch(StackActions.replace('Chat', { friendAddress: address }))
              }
            />
          </View>
        )}
        <LoadFailure text={chat.failure} onRetry={chat.reloadMessages} />
        {chat.messages.length > 0 ? (
          <MessageList
            messages={chat.messages}
            copies={chat.copies}
            hasUnread={chat.hasUnread}
            isNewestVisible={chat.isNewestVisible}
            history={chat.history}
            onRetry={chat.ability?.canWrite ? chat.retry : undefined}
            onNewestVisibleChange={chat.setIsNewestVisible}
          />
        ) : (
          <ScrollView keyboardShouldPersistTaps="handled">
            {chat.isFirstLoad || chat.history.isLoadingOlder ? (
              <ActivityIndicator
                color={colors.primary}
                aria-label="Loading messages"
                style={styles.loading}
              />
            ) : (
              chat.isEmpty && (
                <PageNotice
                  icon="chatbubbles-outline"
                  title="No messages yet"
                  text={`Start the conversation with ${title}`}
                />
              )
            )}
          </ScrollView>
        )}
        <View style={{ paddingBottom: clearance, backgroundColor: colors.background }}>
          <MessageInput
            draft={chat.draft}
            senderName={chat.senderName}
            onSend={chat.send}
            isSending={chat.isSending}
            disabled={!chat.canSend}
            onInfoPress={() => setIsInfoShown(true)}
          />
        </View>
      </View>
      <MessagingInfoModal visible={isInfoShown} onClose={() => setIsInfoShown(false)} />
      <UnifiedAuthModal {...chat.pinModal} />
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1, overflow: 'hidden' },
  movedName: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  backdrop: { position: 'absolute', inset: -60, opacity: 0.2 }, // a blurred picture has faint edges
  loading: { paddingVertical: spacing.xxl },
});
