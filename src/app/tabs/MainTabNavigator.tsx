import {
  type BottomTabBarButtonProps,
  createBottomTabNavigator,
} from '@react-navigation/bottom-tabs';
import { PlatformPressable } from '@react-navigation/elements';
import { useEffect } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { FABRadialMenu } from '@/components/shell/FABRadialMenu';
import { keepFocusOnTab } from '@/components/shell/useTitleFocus';
import { Icon, type IconName } from '@/components/ui/Icon';
import type { TabParamList } from '@/navigation/routes';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useAppMode, useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useTheme } from '@/theme/useTheme';
import { screenErrorBoundary } from '@/app/screenErrorBoundary';
import {
  AirgapStackNavigator,
  FriendsStackNavigator,
  NFTStackNavigator,
  SettingsStackNavigator,
  WalletStackNavigator,
} from './stacks';
import { returnToSettingsMain } from './returnToSettingsMain';
import { DiscoverScreen } from './tabScreens';

const Tabs = createBottomTabNavigator<TabParamList>();

const tabIcon = (filled: IconName, outlined: IconName) =>
  function TabIcon({ focused, color, size }: { focused: boolean; color: string; size: number }) {
    return <Icon name={focused ? filled : outlined} color={color} size={size} />;
  };

/** Also opens the tab if the finger stays on it for long: React Navigation's own button then does nothing. */
const tabButton = ({ onLongPress: _, ...props }: BottomTabBarButtonProps) => (
  <PlatformPressable {...props} />
);

/** Leaves space for the button of the action menu, which also opens Discover. */
function DiscoverPlaceholder() {
  return <View style={styles.placeholder} pointerEvents="none" />;
}

/** The tabs. In signer mode there are fewer of them. */
export function MainTabNavigator() {
  const { theme, nftBackgroundEnabled } = useTheme();
  const { updateActivity } = useAuth();
  const isInitialized = useRemoteSignerStore((state) => state.isInitialized);
  const initialize = useRemoteSignerStore((state) => state.initialize);
  const walletMode = useAppMode() === 'wallet';
  const { colors } = theme;
  const hasBackgroundPicture = Boolean(theme.backgroundImageUrl) && nftBackgroundEnabled;

  useEffect(() => {
    if (!useRemoteSignerStore.getState().isInitialized) void initialize();
  }, [initialize]);

  if (!isInitialized) return <View style={[styles.fill, { backgroundColor: colors.background }]} />;

  const tabs = (
    <Tabs.Navigator
      screenOptions={{
        headerShown: false,
        tabBarButton: tabButton,
        tabBarActiveTintColor: colors.tabIconActive,
        tabBarInactiveTintColor: colors.tabIconInactive,
        tabBarAllowFontScaling: false, // the height of the bar is fixed
        tabBarLabelStyle: styles.label,
        tabBarStyle: {
          backgroundColor: hasBackgroundPicture ? colors.tabBackground : colors.background,
          borderTopColor: colors.border,
          borderTopWidth: hasBackgroundPicture ? StyleSheet.hairlineWidth : 0,
        },
      }}
      screenListeners={{
        tabPress: () => {
          updateActivity();
          keepFocusOnTab();
        },
      }}
      screenLayout={screenErrorBoundary('Home')}
    >
      {walletMode ? (
        <Tabs.Screen
          name="Home"
          component={WalletStackNavigator}
          options={{
            tabBarIcon: tabIcon('wallet', 'wallet-outline'),
          }}
        />
      ) : (
        <Tabs.Screen
          name="Home"
          component={AirgapStackNavigator}
          options={{
            title: 'Signer',
            tabBarIcon: tabIcon('shield-checkmark', 'shield-checkmark-outline'),
          }}
        />
      )}
      {walletMode && (
        <Tabs.Screen
          name="Friends"
          component={FriendsStackNavigator}
          options={{
            tabBarIcon: tabIcon('people', 'people-outline'),
          }}
        />
      )}
      {walletMode && (
        <Tabs.Screen
          name="Discover"
          component={DiscoverScreen}
          options={{ title: '', tabBarButton: DiscoverPlaceholder }}
        />
      )}
      {walletMode && (
        <Tabs.Screen
          name="NFTs"
          component={NFTStackNavigator}
          options={{ tabBarIcon: tabIcon('images', 'images-outline') }}
        />
      )}
      <Tabs.Screen
        name="Settings"
        component={SettingsStackNavigator}
        options={{ tabBarIcon: tabIcon('settings', 'settings-outline') }}
        listeners={({ navigation }) => ({
          // If the tab is focused, React Navigation does this itself
          tabPress: () => !navigation.isFocused() && returnToSettingsMain(navigation),
        })}
      />
    </Tabs.Navigator>
  );
  return (
    <View style={styles.fill}>{walletMode ? <FABRadialMenu>{tabs}</FABRadialMenu> : tabs}</View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  label: {
    fontFamily: Platform.select({ web: 'System' }), // the same as all other texts
    flexShrink: 0, // the line above the bar takes some of its height, which cut off the "g" of "Settings"
  },
  placeholder: { width: 60, height: '100%' }, // a taller one would make the page scroll
});
