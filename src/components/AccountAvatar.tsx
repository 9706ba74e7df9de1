import type { StyleProp, ViewStyle } from 'react-native';

import type { AccountRecord } from '../services/accounts/types';

export interface AccountAvatarProps {
  address?: string;
  /** Diameter in points. */
  size?: number;
  showActiveIndicator?: boolean;
  /** Look for a picture in the name service. */
  useIlumoAvatar?: boolean;
  /** Without a picture draw the pattern made from the address, else a plain disc. */
  fallbackToGenerated?: boolean;
  /** The wallet's record of the address, when there is one. */
  account?: AccountRecord;
  showRekeyIndicator?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function AccountAvatar(_props: AccountAvatarProps) {
  return null;
}
