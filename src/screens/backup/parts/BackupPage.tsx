/*
 * Lays out a page of the backup screens: a header, a scrolling area that opens with an explanatory
 * card and goes on with the caller's children, and a footer if there is an action. It keeps no
 * state of its own. The caller supplies the content, and the theme supplies the colours and
 * spacing.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { Footer } from '@/components/shell/Footer';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { Icon, type IconName } from '@/components/ui/Icon';
import { Screen } from '@/components/ui/layout/Screen';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface BackupPageProps {
  header: string;
  /**
   * Its presence also decides whether the header shows a back button, so a page without it offers
   * no way back there.
   */
  onBack?: () => void;
  icon: IconName;
  /**
   * The name of a theme colour, not a colour value. It is looked up on render and tints the icon
   * fully and the badge behind it at an opacity of 0.12.
   */
  color?: 'primary' | 'success';
  title: string;
  text: string;
  /** The button for the next step. It is in a footer, so that small phones show it without scrolling. */
  action?: ReactNode;
  children: ReactNode;
}

/** A page that starts with a card which explains it. */
export function BackupPage(props: BackupPageProps) {
  const { header, onBack, icon, color = 'primary', title, text, action, children } = props;
  const styles = useThemedStyles(createStyles);
  const tint = useThemeColors()[color];
  // Used only on pages without an action. With one, the footer takes the bottom edge, and the
  // scrolling content keeps its normal padding.
  const bottomPadding = useBottomPadding();
  return (
    <Screen>
      <UniversalHeader
        title={header}
        showBackButton={onBack !== undefined}
        onBackPress={onBack}
        showAccountSelector={false}
      />
      <ScrollView
        contentContainerStyle={[styles.content, !action && { paddingBottom: bottomPadding }]}
      >
        <GlassCard padding="lg">
          <View style={styles.intro}>
            <View style={[styles.badge, { backgroundColor: withAlpha(tint, 0.12) }]}>
              <Icon name={icon} size={32} color={tint} />
            </View>
            <Text
              accessibilityRole="header"
              maxFontSizeMultiplier={MAX_LABEL_SCALE}
              style={styles.title}
            >
              {title}
            </Text>
            <Text style={styles.text}>{text}</Text>
          </View>
        </GlassCard>
        {children}
      </ScrollView>
      {action && <Footer>{action}</Footer>}
    </Screen>
  );
}

/**
 * The radius is half of this side, so the badge is a circle: 64 wide with a radius of 32.
 */
const BADGE = 64;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    intro: { alignItems: 'center', gap: spacing.sm },
    badge: {
      width: BADGE,
      height: BADGE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: BADGE / 2,
    },
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
