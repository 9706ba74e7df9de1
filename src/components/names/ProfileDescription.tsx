/*
 * Turns the raw records of a profile into at most two sections, the quoted text first and a row of
 * link buttons below it. Both records are cleaned or filtered before anything is drawn, so what
 * appears depends on the results and not on the records being present. Without a title the bare
 * sections are returned for the parent to place; with one they sit in a card under a header.
 */
import { StyleSheet, Text, View } from 'react-native';

import { Quotation } from '@/components/ui/content/Quotation';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { NameInfo } from '@/services/network/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { sanitizeParagraphs } from '@/utils/sanitizeText';
import { SocialLinkButton } from './SocialLinkButton';
import { socialLinksOf } from './socialLinks';

interface ProfileDescriptionProps {
  /**
   * Null and undefined both draw nothing, so a profile that is still loading can be passed as it
   * is.
   */
  profile?: Pick<NameInfo, 'bio' | 'socialLinks'> | null;
  /** Shows it in a card of its own, with this heading. */
  title?: string;
}

/** What the owners of a name say about themselves: a text and links. The text is quoted, as nobody has checked it. */
export function ProfileDescription({ profile, title }: ProfileDescriptionProps) {
  const styles = useThemedStyles(createStyles);
  const bio = profile?.bio && sanitizeParagraphs(profile.bio);
  const links = socialLinksOf(profile?.socialLinks);
  // Tests the cleaned text, so that a profile with nothing to show doesn't leave a card with only
  // its heading.
  if (!bio && links.length === 0) return null;
  const sections = (
    <>
      {!!bio && (
        <View style={styles.section}>
          <Quotation style={styles.bio}>{bio}</Quotation>
        </View>
      )}
      {links.length > 0 && (
        <View style={styles.section}>
          <Text style={styles.title}>Social Links</Text>
          <View style={styles.links}>
            {links.map((link) => (
              <SocialLinkButton key={link.platform} {...link} />
            ))}
          </View>
        </View>
      )}
    </>
  );
  if (!title) return sections;
  return (
    <GlassCard>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      {sections}
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.bodySmall, color: colors.textSecondary },
    section: {
      gap: spacing.sm,
      marginTop: spacing.md,
      paddingTop: spacing.md,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
    bio: { ...typography.body, color: colors.text },
    links: { flexDirection: 'row', gap: spacing.md },
  });
