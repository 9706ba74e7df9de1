/*
 * Shows the page and title from the route parameters under a header with two buttons. The web
 * view's loading indicator appears only once, and its default error alert is off. A page that
 * fails to load therefore closes the screen instead of leaving an empty one.
 */
import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { Icon, type IconName } from '@/components/ui/Icon';
import { ThemedWebView } from '@/components/web/ThemedWebView';
import { useTheme } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';

export function WebViewScreen() {
  const { colors, spacing, typography } = useTheme().theme;
  const { url, title } = useRoute<RouteProp<RouteParamList, 'WebView'>>().params;
  const navigation = useNavigation();

  // Builds both header buttons, which differ only in icon and label: each goes back one screen.
  // `hitSlop` extends the touch area by 10 on each side of the icon.
  const button = (icon: IconName, label: string) => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={10}
      onPress={() => navigation.goBack()}
    >
      <Icon name={icon} size={24} color={colors.primary} />
    </Pressable>
  );

  return (
    <SafeAreaView edges={['top']} style={[styles.fill, { backgroundColor: colors.background }]}>
      <View
        style={[
          styles.header,
          { backgroundColor: colors.card, borderColor: colors.border, padding: spacing.md },
        ]}
      >
        {button('arrow-back', 'Back')}
        <Text
          accessibilityRole="header"
          numberOfLines={1}
          style={[typography.heading3 as object, styles.title, { color: colors.text }]}
        >
          {title}
        </Text>
        {button('close', 'Close')}
      </View>
      <ThemedWebView
        source={{ uri: url }}
        showLoadingOnlyOnce
        showDefaultErrorAlert={false}
        onLoadError={(description) => {
          console.error('WebView loading error:', description);
          // Unlike the Discover screen, this one offers no retry, so the user has to open the page
          // again.
          navigation.goBack();
        }}
      />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', borderBottomWidth: 1 },
  title: { flex: 1, textAlign: 'center' },
});
