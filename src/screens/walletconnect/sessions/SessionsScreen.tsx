/*
 * Renders the list that useSessions provides and passes each card its share of the state. The hook
 * does the reading, the confirmation and the disconnecting, while this screen decides between a
 * placeholder, a notice with a way to the scanner, and the cards. Regular ticks render it again,
 * without which the expiry texts would stand still.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { RefreshControl, StyleSheet, Text } from 'react-native';

import { useTicks } from '@/components/hooks/useTicks';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { ListSkeleton } from '@/components/ui/rows/ListSkeleton';
import type { RouteParamList } from '@/navigation/routes';
import { DAppPage } from '@/screens/walletconnect/DAppPage';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { SessionCard } from './SessionCard';
import { useSessions } from './useSessions';

/** Lists the dApps that are connected with WalletConnect 1 or 2, each with a button to disconnect. */
export function SessionsScreen() {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  // Here undefined and an empty list mean different things: the first shows the skeleton, the
  // second the notice that nothing is connected. Treating them alike would claim that there are no
  // connections while they still load.
  const { sessions, disconnectingTopics, refresh, askToDisconnect } = useSessions();
  useTicks(); // the remaining times change
  // Refreshing is always false because refresh reads the sessions synchronously and leaves nothing
  // to wait for. The double negation before the header matters: a bare length of 0 would be
  // rendered as a number outside a Text, which React Native does not allow. Keys combine version
  // and topic, so sessions of the two protocol versions cannot clash.
  return (
    <DAppPage
      title="Connected dApps"
      refreshControl={<RefreshControl refreshing={false} onRefresh={refresh} />}
    >
      {!sessions && <ListSkeleton label="Loading connections" />}
      {sessions?.length === 0 && (
        <PageNotice
          icon="link"
          title="No Connected dApps"
          text="Connect to dApps by scanning QR codes or clicking connection links"
        >
          <GlassButton
            icon="qr-code"
            label="Scan QR Code"
            onPress={() => navigate('Main', { screen: 'Home' }, { pop: true })}
          />
        </PageNotice>
      )}
      {!!sessions?.length && (
        <Text accessibilityRole="header" style={styles.title}>
          {`Active Connections (${sessions.length})`}
        </Text>
      )}
      {sessions?.map((session) => (
        <SessionCard
          key={`${session.version}/${session.topic}`}
          session={session}
          isDisconnecting={disconnectingTopics.includes(session.topic)}
          onDisconnect={() => askToDisconnect(session)}
        />
      ))}
    </DAppPage>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.body, alignSelf: 'flex-start', fontWeight: '600', color: colors.text },
  });
