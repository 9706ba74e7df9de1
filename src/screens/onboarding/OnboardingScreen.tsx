/*
 * Welcomes the user and offers the ways into the app: a card for each account option, and two
 * links for going on without an account or restoring a backup. The cards are built from data, as
 * accountOptions combines the routes for a first account with texts, and each result is spread
 * into an OptionCardWithAnimation. The links navigate directly. One of them replaces the
 * navigation history, while the other keeps this screen beneath the next.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Screen } from '@/components/ui/layout/Screen';
import { accountOptions } from '@/components/accounts/add/accountOptions';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { OptionCardWithAnimation } from './OptionCardWithAnimation';
import { useFirstAccountRoutes } from '@/components/accounts/add/accountRoutes';
import { useEntrance } from '@/components/ui/motion/useEntrance';

/**
 * Metro resolves require when bundling, so the path must stay a literal relative to this file.
 */
const logo = require('../../../assets/splash.png');

/** The first screen of a new user, with all ways to add an account. */
export function OnboardingScreen() {
  // Skipping resets the stack to 'Main' as its only route. Restoring uses navigate instead, so the
  // user can come back here and choose another way.
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  // The start value is negative where that of the cards is positive, so the header and the cards
  // move in from opposite sides.
  const headerEntrance = useEntrance({ from: -20, duration: 500 });
  // The object supplies this screen's own wording for the Ledger option, keyed by the name of its
  // handler. Each option's title serves as a React key below, so titles must differ.
  const options = accountOptions(useFirstAccountRoutes(), {
    onImportLedgerAccount: 'Import accounts secured with your Ledger hardware wallet',
  });

  return (
    <Screen>
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
      >
        <Animated.View style={[styles.header, headerEntrance]}>
          <Image source={logo} style={styles.mark} />
          <Text
            accessibilityRole="header"
            maxFontSizeMultiplier={MAX_FONT_SCALE}
            style={styles.title}
          >
            {/* The non-breaking space keeps the name on one line */}
            {'Welcome to Zun\u00A0Wallet'}
          </Text>
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.subtitle}>
            Your secure gateway to the Zun Network. Choose how you want to get started.
          </Text>
        </Animated.View>
        <View style={styles.cards}>
          {options.map((option, index) => (
            <OptionCardWithAnimation key={option.title} {...option} index={index} />
          ))}
        </View>
        <View style={styles.links}>
          <Pressable
            accessibilityRole="button"
            // A reset, so that the back button doesn't lead to this screen again
            onPress={() => navigation.reset({ index: 0, routes: [{ name: 'Main' }] })}
            style={({ pressed }) => [styles.link, pressed && styles.pressed]}
          >
            <Text style={styles.linkText}>Continue without account</Text>
          </Pressable>
          <Pressable
            accessibilityRole="button"
            onPress={() => navigation.navigate('RestoreWallet', { isOnboarding: true })}
            style={({ pressed }) => [styles.link, pressed && styles.pressed]}
          >
            <Text style={styles.restoreText}>or restore from backup</Text>
          </Pressable>
        </View>
      </ScrollView>
    </Screen>
  );
}

/**
 * Declared after the component, which is fine because the styles that read it are created only
 * when the screen renders, once the module has loaded.
 */
const LOGO_SIZE = 56;

/**
 * With flexGrow the content fills at least the height of the screen, so short content is centred,
 * while taller content grows past it and scrolls. The links have a minimum height of 44 because
 * their small text alone would be hard to hit.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: {
      flexGrow: 1,
      justifyContent: 'center',
      gap: spacing.md,
      paddingHorizontal: spacing.lg,
      paddingTop: spacing.md,
    },
    header: { alignItems: 'center', gap: spacing.sm },
    mark: { width: LOGO_SIZE, height: LOGO_SIZE },
    title: { ...typography.heading1, textAlign: 'center', color: colors.text },
    subtitle: { ...typography.body, textAlign: 'center', color: colors.textMuted },
    cards: { gap: spacing.sm },
    links: { alignSelf: 'center' },
    link: {
      alignSelf: 'center',
      minHeight: 44,
      justifyContent: 'center',
      paddingHorizontal: spacing.md,
    },
    pressed: { opacity: 0.6 },
    restoreText: { ...typography.bodySmall, fontWeight: '500', color: colors.primary },
    linkText: { ...typography.bodySmall, color: colors.textMuted },
  });
