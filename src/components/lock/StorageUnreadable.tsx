import { View } from 'react-native';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useThemeColors } from '@/theme/useTheme';
import { UnreadablePage } from './UnreadablePage';

/** Shown instead of the lock screen while it can't be read whether a PIN is set. The `AuthSession` retries by itself. */
export function StorageUnreadable() {
  const { recheckAuthState } = useAuth();
  const { background } = useThemeColors();
  return (
    <View style={{ flex: 1, backgroundColor: background }}>
      <UnreadablePage
        title="Your wallet stays locked"
        text="This device’s secure storage cannot be read at the moment. Nothing has been changed or deleted, and the app keeps trying."
        onRetry={recheckAuthState}
      />
    </View>
  );
}
