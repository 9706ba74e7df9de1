/*
 * Mirrors the service's active sessions in React state and runs disconnections on request. The
 * list is read once loading is done, again on each sessions_changed event, and on a manual
 * refresh. Disconnecting never edits the list itself, so a card disappears only when one of these
 * reads no longer finds its session.
 */
import { useEffect, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import type { WalletConnectSessionRecord } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { errorMessage } from '@/utils/errors/errorMessage';

/** The active sessions. Undefined until the stored ones have loaded. */
export function useSessions() {
  const [service] = useState(() => WalletConnectService.getInstance());
  const [sessions, setSessions] = useState<WalletConnectSessionRecord[]>();
  const [disconnectingTopics, setDisconnectingTopics] = useState<readonly string[]>([]);

  useEffect(() => {
    const read = () => setSessions(service.getActiveSessions());
    void service.whenLoaded().then(read);
    // Returns what on() gives back, so React calls it as the cleanup when the screen closes. The
    // subscription does not wait for loading, so a change in the meantime is noticed too.
    return service.events.on('sessions_changed', read);
  }, [service]);

  async function disconnect(session: WalletConnectSessionRecord) {
    // A list, since the user can disconnect a second dApp while the first is still in progress.
    // The updater form keeps both topics.
    setDisconnectingTopics((topics) => [...topics, session.topic]);
    try {
      await service.disconnectSession(session);
      showDialog('Success', 'Session disconnected successfully');
    } catch (error) {
      console.error('Failed to disconnect session:', error);
      showDialog('Error', errorMessage(error));
    } finally {
      // Runs after success and failure alike, so the button works again if the session is still
      // there.
      setDisconnectingTopics((topics) => topics.filter((topic) => topic !== session.topic));
    }
  }

  return {
    sessions,
    disconnectingTopics,
    refresh: () => setSessions(service.getActiveSessions()),
    // Only opens the question. The disconnection starts when the user confirms, and reports its
    // own errors, so its promise can be ignored.
    askToDisconnect: (session: WalletConnectSessionRecord) =>
      showDialog(
        'Disconnect Session',
        `Are you sure you want to disconnect from ${session.peerMetadata.name}?`,
        [
          { text: 'Cancel', style: 'cancel' },
          { text: 'Disconnect', style: 'destructive', onPress: () => void disconnect(session) },
        ],
      ),
  };
}
