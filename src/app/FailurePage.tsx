import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StatusBar, StyleSheet, Text, useColorScheme } from 'react-native';
import { withReadableText } from '@/theme/contrast';
import { darkTheme, lightTheme, type Theme } from '@/theme/theme';

type Search = 'running' | 'found' | 'nothing' | 'installing' | 'notInstalled';

const searchTexts: Record<Search, string> = {
  running: 'Looking for an Update…',
  found: 'Install the Update',
  nothing: 'No Update Yet: Look Again',
  installing: 'Installing the Update…',
  notInstalled: 'Not Installed: Look Again',
};

const loadStore = async () => (await import('@/stores/updateStore')).useUpdateStore.getState();

interface FailurePageProps {
  error: unknown;
  /** The default depends on the phone's light or dark mode. */
  theme?: Theme;
  onRetry: () => void;
  onBack?: () => void;
}

/** Replaces a screen or the whole app after an error. Uses no other components of the app, as they may be the cause. */
export function FailurePage({ error, theme, onRetry, onBack }: FailurePageProps) {
  const phoneTheme = useColorScheme() === 'dark' ? darkTheme : lightTheme;
  const { colors, spacing, typography, borderRadius } = theme ?? withReadableText(phoneTheme);
  const { message, stack } =
    error instanceof Error ? error : { message: String(error ?? ''), stack: '' };
  const [search, setSearch] = useState<Search>('running');
  const isBusy = search === 'running' || search === 'installing';

  const lookForUpdate = async () => {
    const isFound = await loadStore()
      .then((store) => store.checkForUpdate({ silent: true }))
      .catch(() => false);
    setSearch(isFound ? 'found' : 'nothing');
  };

  const install = async () => {
    setSearch('installing');
    // Restarts the app if it succeeds
    await loadStore()
      .then((store) => store.downloadAndInstall())
      .catch((failure) => console.warn('Failed to install an update:', failure));
    setSearch('notInstalled');
  };

  useEffect(() => {
    // eslint-disable-next-line react-hooks/set-state-in-effect -- only once the answer is there
    void lookForUpdate();
  }, []);

  const pressUpdate = () => {
    if (search === 'found') return void install();
    setSearch('running');
    void lookForUpdate();
  };

  const button = (label: string, onPress: () => void, isDisabled = false) => (
    <Pressable
      accessibilityRole="button"
      disabled={isDisabled}
      onPress={onPress}
      style={[
        styles.button,
        { borderColor: colors.border, borderRadius: borderRadius.lg, padding: spacing.md },
        { backgroundColor: colors.card, opacity: isDisabled ? 0.6 : 1 },
      ]}
    >
      <Text style={[typography.body, styles.centred, { color: colors.text }]}>{label}</Text>
    </Pressable>
  );

  return (
    <ScrollView
      style={{ backgroundColor: colors.background }}
      contentContainerStyle={[styles.column, { padding: spacing.lg, gap: spacing.md }]}
    >
      {!theme && <StatusBar barStyle={colors.statusBar} /> /* the app's own has gone */}
      <Text
        accessibilityRole="header"
        style={[typography.heading2, styles.centred, { color: colors.text }]}
      >
        Something went wrong
      </Text>
      <Text style={[typography.body, styles.centred, { color: colors.textSecondary }]}>
        Your accounts and keys are still on this phone. Don&apos;t delete the app: that would erase
        them.
      </Text>
      {onBack && button('Go Back', onBack)}
      {button('Try Again', onRetry)}
      {button(searchTexts[search], pressUpdate, isBusy)}
      <Text style={[typography.body, styles.centred, { color: colors.error }]}>
        {message || 'Unknown error'}
      </Text>
      <Text style={[typography.mono, styles.stack, { color: colors.textMuted }]}>
        {stack ?? ''}
      </Text>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  column: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  // Stretched, so that a long word in the message, such as an address, breaks at the edge of the screen
  centred: { alignSelf: 'stretch', textAlign: 'center' },
  stack: { alignSelf: 'stretch' },
  button: { width: '100%', maxWidth: 320, alignItems: 'center', borderWidth: 1 },
});
