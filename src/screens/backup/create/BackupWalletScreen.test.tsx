import { render, screen } from '@testing-library/react-native';

import { InScreen } from '~/tests/support/InScreen';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { useExperimentalStore } from '@/stores/experimentalStore';
import { BackupWalletScreen } from './BackupWalletScreen';

test.each([true, false])(
  'says which messages a restore brings back if messaging is on: %s',
  async (messagingEnabled) => {
    useExperimentalStore.setState({ messagingEnabled });
    await render(
      <AuthProvider>
        <InScreen>
          <BackupWalletScreen />
        </InScreen>
      </AuthProvider>,
    );
    expect(screen.getByText('Friends List')).toBeOnTheScreen();
    expect(screen.queryAllByText('Only those that you have received')).toHaveLength(
      Number(messagingEnabled),
    );
  },
);
