import { StackActions, useNavigation } from '@react-navigation/native';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { useFieldWithHint } from '@/components/ui/inputs/useFieldWithHint';
import { ListRow } from '@/components/ui/rows/ListRow';
import { showDialog } from '@/platform/dialogs/dialogs';
import { ContactPicture } from '@/components/names/ContactPicture';
import { isNoAddress, usePeopleSearch } from '@/components/names/usePeopleSearch';
import { useMessagingAccount } from '@/screens/messages/shared/useMessagingAccount';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { findPeople } from '@/services/friends/people';
import { useFriendsStore } from '@/stores/friendsStore';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { isValidAddress } from '@/utils/codecs/address';
import { type RecipientOption, recipientOptions } from './recipientOptions';

/** Selects the recipient of a new message. The chat then replaces this screen. */
export function NewMessageScreen() {
  const navigation = useNavigation();
  const close = useCloseScreen();
  const styles = useThemedStyles(createStyles);
  const field = useFieldWithHint(210);
  const friends = useFriendsStore((state) => state.friends);
  const search = usePeopleSearch(findPeople, '', isNoAddress);
  const { query } = search;
  const isAddress = isValidAddress(query);
  const options = recipientOptions(query, friends, search.found);

  useMessagingAccount(({ isLedger, isRegistered }) => {
    const back = [{ text: 'OK', onPress: close }];
    if (isLedger) showDialog('Ledger Not Supported', NOT_FOR_LEDGER, back);
    else if (isRegistered === false) showDialog('Messaging Not Enabled', NOT_ENABLED, back);
  });

  const open = ({ address: friendAddress, name: friendIlumoName }: RecipientOption) =>
    navigation.dispatch(StackActions.replace('Chat', { friendAddress, friendIlumoName }));

  return (
    <Screen>
      <UniversalHeader
        title="New Message"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <View style={styles.input}>
        <Text style={styles.to}>To:</Text>
        <View style={field}>
          <GlassInput
            placeholder="Address or Ilumo name"
            accessibilityLabel="Address or Ilumo name"
            autoFocus
            autoCapitalize="none"
            autoCorrect={false}
            clearButton
            busyLabel={search.isLoading ? 'Searching' : undefined}
            value={search.text}
            onChangeText={search.setText}
          />
        </View>
      </View>
      {isAddress && (
        <Pressable
          accessibilityRole="button"
          style={styles.start}
          onPress={() => open(options[0]!)}
        >
          <Text style={styles.startText}>
            Start conversation with <Text style={styles.address}>{formatAddress(query)}</Text>
          </Text>
        </Pressable>
      )}
      <FlatList
        data={options}
        keyExtractor={({ name, address }) => `${name} ${address}`}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={[styles.list, { paddingBottom: useBottomPadding() }]}
        ListHeaderComponent={
          !query && friends.length > 0 ? <Text style={styles.section}>Friends</Text> : undefined
        }
        ListEmptyComponent={
          search.hasFailed ? (
            <PageNotice
              icon="cloud-offline-outline"
              text="The search could not be made. Check your connection."
              onRetry={search.searchNow}
            />
          ) : query && !search.isSearching ? (
            <PageNotice icon="search" text="No results found. Try an address or Ilumo name." />
          ) : undefined
        }
        renderItem={({ item }) => (
          <ListRow
            picture={<ContactPicture address={item.address} avatar={item.avatar} size={44} />}
            title={item.name ?? formatAddress(item.address)}
            subtitle={item.name && formatAddress(item.address)}
            isCode
            right={
              item.isFriend && (
                <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.friend}>
                  Friend
                </Text>
              )
            }
            onPress={() => open(item)}
          />
        )}
      />
    </Screen>
  );
}

const NOT_FOR_LEDGER =
  'Encrypted messaging is not available for Ledger accounts. Please switch to a standard account.';
const NOT_ENABLED = 'You need to enable encrypted messaging before you can send messages.';

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    fill: { flex: 1 },
    input: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: spacing.sm,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
    },
    to: { ...typography.body, color: colors.textSecondary },
    start: { paddingHorizontal: spacing.md, paddingVertical: 12 },
    startText: { ...typography.body, color: colors.text },
    address: { fontWeight: '600', color: colors.primary },
    list: { paddingHorizontal: spacing.sm },
    section: {
      ...typography.caption,
      padding: spacing.sm,
      textTransform: 'uppercase',
      color: colors.textSecondary,
    },
    friend: { ...typography.caption, fontWeight: '600', color: colors.primary },
  });
