import { useEffect, useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { DialogHost } from '@/components/modals/DialogHost';
import { NFTBackground } from '@/components/ui/surfaces/NFTBackground';
import { activeTheme } from '@/theme/activeTheme';
import { extractColorsWithPalettes } from '@/theme/nft/imageColors';
import type { ThemeMode } from '@/theme/theme';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { initialThemeSettings, type ThemeSettings } from '@/theme/settings/themeSettings';
import { useTheme } from '@/theme/useTheme';
import { picture } from './picture';
import { Accounts } from './sections/Accounts';
import { ActionMenu } from './sections/ActionMenu';
import { Authorisation } from './sections/Authorisation';
import { Buttons } from './sections/Buttons';
import { Cards } from './sections/Cards';
import { Codes } from './sections/Codes';
import { Colors } from './sections/Colors';
import { Dialogs } from './sections/Dialogs';
import { Headers } from './sections/Headers';
import { Inputs } from './sections/Inputs';
import { Ledger } from './sections/Ledger';
import { Notices } from './sections/Notices';
import { Profiles } from './sections/Profiles';
import { RecoveryPhrases } from './sections/RecoveryPhrases';
import { Rows } from './sections/Rows';
import { Toasts } from './sections/Toasts';
import { Typography } from './sections/Typography';

const sections = {
  Headers,
  Accounts,
  Cards,
  Rows,
  Notices,
  Buttons,
  Inputs,
  Dialogs,
  Authorisation,
  Codes,
  Ledger,
  Profiles,
  RecoveryPhrases,
  Toasts,
  ActionMenu,
  Typography,
  Colors,
};
const columns = ['light', 'dark', 'nft-light', 'nft-dark', 'nft-plain'] as const;
type Column = (typeof columns)[number];

// ?theme=dark shows one column, ?section=Buttons one section
const query = new URLSearchParams(globalThis.location?.search);
const shownColumns = columns.filter((name) => (query.get('theme') ?? name) === name);
const shownSections = Object.entries(sections).filter(
  ([name]) => (query.get('section') ?? name) === name,
);

/** Shows all shared components in all variants, with each kind of theme side by side. */
export function Gallery() {
  const [nft, setNft] = useState<Partial<ThemeSettings> | null>(null);
  useEffect(() => {
    void extractColorsWithPalettes(picture).then(({ palettes, ...nftColors }) =>
      setNft({
        nftThemeEnabled: true,
        nftThemeData: { contractId: 1, tokenId: '1', imageUrl: picture, nftName: 'Dune #1' },
        nftColors,
        nftPalettes: palettes,
      }),
    );
  }, []);
  if (!nft) return null;

  return (
    <SafeAreaProvider>
      <View style={styles.columns}>
        {shownColumns.map((name) => (
          <Themed key={name} column={name} nft={nft}>
            <Content title={name} />
          </Themed>
        ))}
      </View>
      <Themed column={shownColumns[0] ?? 'light'} nft={nft}>
        <DialogHost />
      </Themed>
    </SafeAreaProvider>
  );
}

function Themed({
  column,
  nft,
  children,
}: {
  column: Column;
  nft: Partial<ThemeSettings>;
  children: ReactNode;
}) {
  const mode: ThemeMode = column.endsWith('dark') ? 'dark' : 'light';
  const settings = {
    ...initialThemeSettings,
    ...(column.startsWith('nft') ? nft : {}),
    nftBackgroundEnabled: column !== 'nft-plain',
  };
  const context = {
    ...defaultThemeContext,
    ...settings,
    isDark: mode === 'dark',
    theme: activeTheme(settings, mode),
  };
  return <ThemeContext.Provider value={context}>{children}</ThemeContext.Provider>;
}

function Content({ title }: { title: string }) {
  const { theme } = useTheme();
  return (
    <View style={styles.column}>
      <NFTBackground>
        <ScrollView contentContainerStyle={{ paddingVertical: theme.spacing.lg }}>
          <Text style={[styles.name, theme.typography.caption, { color: theme.colors.textMuted }]}>
            {title}
          </Text>
          {shownSections.map(([name, Section]) => (
            <Section key={name} />
          ))}
        </ScrollView>
      </NFTBackground>
    </View>
  );
}

const styles = StyleSheet.create({
  columns: { flex: 1, flexDirection: 'row' },
  column: { flex: 1, minWidth: 360, maxWidth: 480 },
  name: { textAlign: 'center' },
});
