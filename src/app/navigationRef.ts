import { createNavigationContainerRef } from '@react-navigation/native';

import type { RouteParamList } from '@/navigation/routes';

/** The handle through which what is no screen opens screens. */
export const navigationRef = createNavigationContainerRef<RouteParamList>();
