import { StyleSheet, Text, View } from 'react-native';

import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { Icon, type IconName } from '@/components/ui/Icon';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import { ListRow } from '@/components/ui/rows/ListRow';
import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import type { AccountRecord } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

export type Point = [icon: IconName, text: string];

/** A list of points that explains what is going to happen. */
export function Points({ heading, points }: { heading?: string; points: Point[] }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <View style={styles.points}>
      {heading && (
        <Text accessibilityRole="header" style={styles.heading}>
          {heading}
        </Text>
      )}
      {points.map(([icon, text]) => (
        <View key={text} style={styles.point}>
          <Icon name={icon} size={20} color={primary} />
          <Text style={styles.text}>{text}</Text>
        </View>
      ))}
    </View>
  );
}

interface MovedAccountProps {
  title: string;
  account: Pick<AccountRecord, 'address' | 'label'>;
}

export const MovedAccount = ({ title, account: { address, label } }: MovedAccountProps) => (
  <DetailCard title={title} capitals>
    <ListRow
      picture={<AccountAvatar address={address} size={40} useIlumoAvatar={false} />}
      title={label || 'Unnamed Account'}
      subtitle={formatAddress(address, 8, 8)}
      isCode
      wraps
    />
  </DetailCard>
);

export const Success = (props: { title: string; message?: string }) => (
  <AuthorisationProgress isSuccess icon="checkmark-circle" {...props} />
);

export const Failure = ({ title, error }: { title: string; error: string }) => (
  <AuthorisationProgress
    isFailure
    icon="close-circle"
    title={title}
    message={error || 'An unknown error occurred'}
  />
);

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    points: { gap: spacing.sm },
    heading: { ...typography.body, fontWeight: '600', color: colors.text },
    point: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    text: { ...typography.bodySmall, flex: 1, color: colors.textSecondary },
  });
