import { BottomTabBarHeightContext } from '@react-navigation/bottom-tabs';
import { ThemeProvider, useTheme } from '@react-navigation/native';
import { type ComponentProps, use, useMemo } from 'react';
import { ScreenStack } from '@/app/ScreenStack';
import { NFTBackground } from '@/components/ui/surfaces/NFTBackground';
import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';
import { rootScreens } from '@/app/rootScreens';
import { tabScreens } from './tabScreens';

const screens = { ...rootScreens, ...tabScreens };

function TabStack(stack: Pick<ComponentProps<typeof ScreenStack>, 'name' | 'first'>) {
  const theme = useTheme();
  // The stack fills its background with this colour, which would hide the background picture
  const transparentTheme = useMemo(
    () => ({ ...theme, colors: { ...theme.colors, background: 'transparent' } }),
    [theme],
  );
  return (
    <TabBarHeight value={use(BottomTabBarHeightContext)}>
      <NFTBackground>
        <ThemeProvider value={transparentTheme}>
          <ScreenStack {...stack} screens={screens} />
        </ThemeProvider>
      </NFTBackground>
    </TabBarHeight>
  );
}

export const WalletStackNavigator = () => <TabStack name="home" first="HomeMain" />;
export const FriendsStackNavigator = () => <TabStack name="friends" first="FriendsList" />;
export const NFTStackNavigator = () => <TabStack name="nfts" first="NFTMain" />;
export const SettingsStackNavigator = () => <TabStack name="settings" first="SettingsMain" />;
/** The "Home" tab of a phone in signer mode. */
export const AirgapStackNavigator = () => <TabStack name="signer" first="AirgapHome" />;
