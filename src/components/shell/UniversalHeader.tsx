import { type ReactNode, use, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useIgnoreFirstTouches } from '@/platform/input/useIgnoreFirstTouches';
import { useAppWidth } from '@/platform/views/AppFrame';
import type { AccountRecord } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { useActiveAccount, useHasSeveralAccounts } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { AccountSelector } from '@/components/accounts/AccountSelector';
import { Icon } from '@/components/ui/Icon';
import { IsOnSurface } from '@/components/ui/surfaces/IsOnSurface';
import { SafeBlurView } from '@/components/ui/surfaces/SafeBlurView';
import { Highlight } from '@/components/ui/surfaces/Highlight';
import { AnimatedPressable, usePressMotion } from '@/components/ui/motion/usePressMotion';
import { ACCOUNT_WIDTH, BACK_BUTTON, fitHeader } from './fitHeader';
import { useTitleFocus } from './useTitleFocus';

export interface UniversalHeaderProps {
  title?: string;
  subtitle?: string;
  showBackButton?: boolean;
  onBackPress?: () => void;
  showAccountSelector?: boolean;
  /** Default: the active account. */
  account?: AccountRecord | null;
  onAccountSelectorPress?: () => void;
  rightAction?: ReactNode;
  floating?: boolean;
  showBorder?: boolean;
  largeTitle?: boolean;
}

export function UniversalHeader({ floating, showBorder, ...row }: UniversalHeaderProps) {
  const { theme } = useTheme();
  const styles = useThemedStyles(createStyles);
  const dark = theme.mode === 'dark';
  const isOnSurface = use(IsOnSurface);
  useIgnoreFirstTouches(row.title ?? ''); // a new title means a new page, even if the screen is the same

  if (!floating && (isOnSurface || !theme.backgroundImageUrl)) {
    return (
      <View style={[styles.plain, showBorder && styles.border]}>
        <HeaderRow {...row} />
      </View>
    );
  }
  return (
    <SafeBlurView
      intensity={theme.glass.medium.blur}
      tint={dark ? 'dark' : 'light'}
      style={[styles.glass, showBorder && styles.glassBorder, floating && styles.floating]}
    >
      <View style={styles.fill} />
      <Highlight alpha={dark ? 0.08 : 0.5} height={32} />
      <HeaderRow {...row} />
    </SafeBlurView>
  );
}

/** The initial value for the width of `rightAction`, which is an icon button in most headers. */
const ICON_BUTTON = 44;

function HeaderRow({
  title = '',
  subtitle: givenSubtitle,
  showBackButton = false,
  onBackPress,
  showAccountSelector = true,
  account: givenAccount,
  onAccountSelectorPress,
  rightAction,
  largeTitle = false,
}: UniversalHeaderProps) {
  const styles = useThemedStyles(createStyles);
  const width = useAppWidth();
  const { fontScale } = useWindowDimensions();
  const [actionWidth, setActionWidth] = useState(ICON_BUTTON);
  const heading = useTitleFocus();
  const active = useActiveAccount();
  const account = givenAccount === undefined ? active : givenAccount;
  // Where it can't be changed, the page is about the whole wallet
  const namesAccount = useHasSeveralAccounts() && !!onAccountSelectorPress;
  const accountWidth = ACCOUNT_WIDTH[onAccountSelectorPress ? 'withArrow' : 'picture'];
  const parts = {
    title,
    subtitle: givenSubtitle,
    accountName: namesAccount && account ? accountName(account) : undefined,
    hasBackButton: showBackButton,
    accountWidth: showAccountSelector ? accountWidth : 0,
    actionWidth: rightAction ? actionWidth : 0,
  };
  const window = { width, fontScale };
  const { fontSize, showsName, subtitle, isSubtitleBelow } = fitHeader(parts, window);
  const secondLine = subtitle !== undefined && (
    <Text numberOfLines={3} maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.subtitle}>
      {subtitle}
    </Text>
  );
  const row = (
    <View style={styles.row}>
      {showBackButton && <BackButton onPress={onBackPress} />}
      <View style={[styles.titles, isSubtitleBelow && styles.onlyTitle]}>
        <Text
          ref={heading}
          accessible
          accessibilityRole="header"
          numberOfLines={2}
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          style={[styles.title, { fontSize }, largeTitle && styles.largeTitle]}
        >
          {title}
        </Text>
        {!isSubtitleBelow && secondLine}
      </View>
      {showAccountSelector && (
        <View style={[styles.account, { minWidth: accountWidth }]}>
          <AccountSelector
            account={account}
            compact
            showsName={showsName}
            showBalance={false}
            onPress={onAccountSelectorPress}
          />
        </View>
      )}
      {rightAction ? (
        <View onLayout={({ nativeEvent }) => setActionWidth(nativeEvent.layout.width)}>
          {rightAction}
        </View>
      ) : null}
    </View>
  );
  if (!isSubtitleBelow) return row;
  return (
    <>
      {row}
      <View style={[styles.below, showBackButton && styles.besideBack]}>{secondLine}</View>
    </>
  );
}

function BackButton({ onPress }: { onPress?: () => void }) {
  const { theme } = useTheme();
  const styles = useThemedStyles(createStyles);
  const motion = usePressMotion({ scale: 0.9, opacity: 1 });
  return (
    <AnimatedPressable
      accessibilityRole="button"
      accessibilityLabel="Go back"
      hitSlop={10}
      onPress={onPress}
      onPressIn={motion.onPressIn}
      onPressOut={motion.onPressOut}
      style={[styles.back, motion.style]}
    >
      <Icon name="chevron-back" size={22} color={theme.colors.text} />
    </AnimatedPressable>
  );
}

/** Enough for a title with a subtitle, or for one of two lines. */
const HEIGHT = 60;

const createStyles = ({
  mode,
  colors,
  spacing,
  borderRadius,
  typography,
  backgroundImageUrl,
}: Theme) =>
  StyleSheet.create({
    plain: { backgroundColor: backgroundImageUrl ? undefined : colors.background },
    border: { borderBottomWidth: 1, borderBottomColor: colors.border },
    glass: { overflow: 'hidden' },
    glassBorder: { borderBottomWidth: 1, borderBottomColor: colors.glassBorder },
    floating: {
      marginHorizontal: spacing.md,
      marginTop: spacing.sm,
      borderRadius: borderRadius.xl,
      borderWidth: 1,
      borderColor: colors.glassBorder,
    },
    fill: {
      ...StyleSheet.absoluteFill,
      pointerEvents: 'none',
      backgroundColor: mode === 'dark' ? 'rgba(20, 20, 25, 0.75)' : 'rgba(255, 255, 255, 0.8)',
    },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      minHeight: HEIGHT,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.xs,
    },
    back: {
      // At the same place on all screens, even if a long title makes the header higher
      alignSelf: 'flex-start',
      marginTop: (HEIGHT - BACK_BUTTON) / 2 - spacing.xs,
      width: BACK_BUTTON,
      height: BACK_BUTTON,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.md,
      borderWidth: 1,
      borderColor: colors.glassBorder,
      backgroundColor: colors.glassBackground,
    },
    titles: { flexGrow: 1, flexShrink: 1 },
    // The subtitle below lies over this padding, which keeps the title's place
    onlyTitle: { paddingVertical: 12 },
    below: { marginTop: -spacing.md, paddingHorizontal: spacing.md, paddingBottom: 12 },
    besideBack: { paddingLeft: spacing.md + BACK_BUTTON + spacing.sm },
    title: {
      fontWeight: typography.heading2.fontWeight,
      letterSpacing: typography.heading2.letterSpacing,
      color: colors.text,
    },
    largeTitle: {
      fontSize: typography.heading1.fontSize,
      fontWeight: typography.heading1.fontWeight,
      letterSpacing: typography.heading1.letterSpacing,
    },
    subtitle: {
      marginTop: 2,
      fontSize: typography.caption.fontSize,
      fontWeight: typography.caption.fontWeight,
      color: colors.textMuted,
    },
    // If both don't fit, only the account selector shrinks. If the title shrank even slightly, a word would break
    account: { flexShrink: 100_000, maxWidth: 200 },
  });
