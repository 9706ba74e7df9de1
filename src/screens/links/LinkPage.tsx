import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';

import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { Screen } from '@/components/ui/layout/Screen';
import { useTheme } from '@/theme/useTheme';

interface LinkPageProps {
  title: string;
  footer?: ReactNode;
  children: ReactNode;
}

/** The layout of the screens that links open: scrollable content and a fixed footer. */
export function LinkPage({ title, footer, children }: LinkPageProps) {
  const navigation = useNavigation();
  const { md } = useTheme().theme.spacing;
  return (
    <Screen>
      <UniversalHeader
        title={title}
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <ScrollView contentContainerStyle={{ gap: md, padding: md }}>{children}</ScrollView>
      {footer}
    </Screen>
  );
}
