import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { ComponentType } from 'react';
import { Platform } from 'react-native';

import type { ScreenParamList } from '@/navigation/routes';
import { screenErrorBoundary } from './screenErrorBoundary';

type StackName = 'root' | 'home' | 'friends' | 'nfts' | 'settings' | 'signer';
/** 'rootSheet' is in the root stack, and slides up from the bottom. */
type ScreenLocation = StackName | 'rootSheet';

export type Screens = Partial<Record<keyof ScreenParamList, [ScreenLocation[], ComponentType]>>;

const Stack = createNativeStackNavigator<ScreenParamList>();

const card = { headerShown: false, animation: 'slide_from_right' } as const;
const transparentCard = { ...card, contentStyle: { backgroundColor: 'transparent' } };
const sheet = { presentation: 'modal', animation: 'slide_from_bottom' } as const;

interface ScreenStackProps {
  name: StackName;
  screens: Screens;
  first: keyof ScreenParamList;
  /** The tabs. Only for the root stack. */
  main?: ComponentType;
  /** On iPhones the root stack decides this, also for the stacks in it. */
  statusBarStyle?: 'light' | 'dark';
}

/** A stack navigator with all screens of `screens` that belong to the stack `name`. */
export function ScreenStack({ name, screens, first, main, statusBarStyle }: ScreenStackProps) {
  const isRoot = name === 'root';
  return (
    <Stack.Navigator
      initialRouteName={first}
      screenOptions={{
        ...(isRoot ? card : transparentCard),
        ...(Platform.OS === 'ios' && { statusBarStyle }),
      }}
      screenLayout={screenErrorBoundary(first)}
    >
      {main && <Stack.Screen name="Main" component={main} />}
      {Object.entries(screens).map(([route, [locations, component]]) => {
        const isSheet = isRoot && locations.includes('rootSheet');
        if (!isSheet && !locations.includes(name)) return null;
        return (
          <Stack.Screen
            key={route}
            name={route as keyof ScreenParamList}
            component={component}
            options={isSheet ? sheet : undefined}
          />
        );
      })}
    </Stack.Navigator>
  );
}
