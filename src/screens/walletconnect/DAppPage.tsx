import type { ReactNode } from 'react';
import { ScrollView, type ScrollViewProps, StyleSheet } from 'react-native';

import { Footer } from '@/components/shell/Footer';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { Screen } from '@/components/ui/layout/Screen';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { useCloseScreen } from '@/components/shell/useCloseScreen';

interface DAppPageProps extends Pick<ScrollViewProps, 'refreshControl' | 'children'> {
  title: string;
  showBackButton?: boolean;
  buttons?: ReactNode;
}

/** The layout of all WalletConnect screens. */
export function DAppPage({ title, showBackButton = true, buttons, ...content }: DAppPageProps) {
  const styles = useThemedStyles(createStyles);
  const endSpace = useBottomPadding();
  return (
    <Screen>
      <UniversalHeader
        title={title}
        showBackButton={showBackButton}
        onBackPress={useCloseScreen()}
        showAccountSelector={false}
      />
      <ScrollView
        contentContainerStyle={[styles.content, !buttons && { paddingBottom: endSpace }]}
        {...content}
      />
      {buttons && <Footer>{buttons}</Footer>}
    </Screen>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ content: { gap: spacing.md, padding: spacing.md } });
