import { createNavigationContainerRef } from '@react-navigation/native';

import type { RouteParamList } from '@/navigation/routes';

/** For navigation outside of components. */
export const navigationRef = createNavigationContainerRef<RouteParamList>();
