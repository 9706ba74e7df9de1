/*
 * Shows one friend as a card that can be pressed, with picture, name, shortened address and a
 * caption. It holds no state: the friend comes in as a prop and is handed back unchanged to
 * onPress.
 */
import { StyleSheet, View } from 'react-native';

import { ContactPicture } from '@/components/names/ContactPicture';
import { Icon } from '@/components/ui/Icon';
import { ListRow } from '@/components/ui/rows/ListRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { type Friend, NOT_THEIR_NAME, ownsName } from '@/services/friends/friend';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { quoteText } from '@/utils/sanitizeText';

/**
 * Exported so that the star on the friend's profile has the same colour as the badge here.
 */
export const FAVOURITE_COLOR = '#F59E0B';

interface FriendListItemProps {
  friend: Friend;
  onPress: (friend: Friend) => void;
}

export function FriendListItem({ friend, onPress }: FriendListItemProps) {
  const styles = useThemedStyles(createStyles);
  const { ilumoName, address, avatar, bio, isFavorite } = friend;
  const picture = (
    <View>
      <ContactPicture address={address} avatar={avatar} size={48} />
      {isFavorite && (
        <View style={styles.badge}>
          <Icon name="star" size={12} color={FAVOURITE_COLOR} />
        </View>
      )}
    </View>
  );
  // The bio is the friend's own text, so it appears in quotation marks. If the name is no longer
  // theirs, the app's unquoted warning takes its place.
  return (
    <GlassCard padding="none" noHighlight style={styles.card}>
      <ListRow
        picture={picture}
        title={ilumoName}
        subtitle={formatAddress(address)}
        caption={ownsName(friend) ? quoteText(bio) : NOT_THEIR_NAME}
        isCode
        onPress={() => onPress(friend)}
      />
    </GlassCard>
  );
}

/**
 * An icon box of 12 with a padding of 3 on both sides is 18 wide, so a radius of 10 makes the
 * badge round.
 */
const createStyles = ({ colors, spacing }: Theme) =>
  StyleSheet.create({
    card: { marginBottom: spacing.sm },
    badge: {
      position: 'absolute',
      top: -4,
      right: -4,
      padding: 3,
      borderRadius: 10,
      backgroundColor: colors.background,
    },
  });
