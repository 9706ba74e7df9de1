import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { AccountHeader } from '@/components/shell/AccountHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import { Note } from '@/components/ui/content/Note';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import type { RouteParamList } from '@/navigation/routes';
import { LoadFailure } from '@/screens/messages/shared/LoadFailure';
import { useShowHiddenThreads } from '@/stores/messagesStore';
import { spacing } from '@/theme/tokens';
import { InboxActions } from './InboxActions';
import { RegistrationPrompt } from './InboxNotices';
import { ThreadList } from './ThreadList';
import { useInbox } from './useInbox';

/** The active account's conversations or, if it has no messaging key yet, the button to register one. */
export function MessagesInboxScreen() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const inbox = useInbox();
  const { address, ability, failure, hasThreads } = inbox;
  const [search, setSearch] = useState('');
  const showsHidden = useShowHiddenThreads();
  const endSpace = useBottomPadding();
  // Until the network has responded, stored conversations are shown
  const showsThreads = inbox.isRegistered ?? hasThreads;
  const startConversation = () => navigation.navigate('NewMessage');

  return (
    <Screen>
      <AccountHeader title={showsHidden ? 'Hidden Messages' : 'Messages'} showBackButton={false} />
      {address && showsThreads && !ability?.isLedger ? (
        <>
          <View style={styles.tools}>
            <View style={styles.screen}>
              <GlassInput
                leftIcon="search"
                placeholder="Search conversations"
                accessibilityLabel="Search conversations"
                autoCapitalize="none"
                autoCorrect={false}
                clearButton
                value={search}
                onChangeText={setSearch}
              />
            </View>
            <InboxActions onNewMessage={startConversation} />
          </View>
          {ability?.canRead === false && ability.refusal && (
            <View style={styles.note}>
              <Note icon="key-outline" color="warning">
                {ability.refusal}
              </Note>
            </View>
          )}
          {hasThreads && <LoadFailure text={failure} onRetry={inbox.refresh} />}
          <ThreadList
            owner={address}
            search={search}
            isFirstLoad={inbox.isFirstLoad}
            failure={failure}
            isRefreshing={inbox.isRefreshing}
            onRefresh={ability?.canRead ? inbox.refresh : undefined}
            onNewMessage={startConversation}
          />
        </>
      ) : (
        <ScrollView contentContainerStyle={{ paddingBottom: endSpace }}>
          {!address ? (
            <PageNotice icon="wallet-outline" text="No account selected" />
          ) : !ability ? (
            <PageLoading text="Checking messaging status..." />
          ) : ability.isLedger ? (
            <PageNotice
              icon="hardware-chip-outline"
              title="Ledger Not Supported"
              text="Encrypted messaging requires signing a challenge message, which the Ledger Algorand app doesn't support. Please switch to a standard account to use messaging."
            />
          ) : inbox.isRegistered === undefined ? (
            <LoadFailure isPage text={failure} onRetry={inbox.refresh} />
          ) : (
            <RegistrationPrompt
              refusal={ability.refusal}
              isRegistering={inbox.isRegistering}
              onRegister={inbox.register}
            />
          )}
        </ScrollView>
      )}
      <UnifiedAuthModal {...inbox.pinModal} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  tools: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  note: { paddingHorizontal: spacing.md, paddingBottom: spacing.sm },
});
