import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';

import type { RouteParamList } from '@/navigation/routes';
import { QRScanner } from './QRScanner';

/** Scans payment requests, WalletConnect links and addresses. */
export function QRScannerScreen() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { params } = useRoute<RouteProp<RouteParamList, 'QRScanner'>>();

  const close = () =>
    navigation.canGoBack() ? navigation.goBack() : navigation.navigate('Main', { screen: 'Home' });

  const openSendForm = (qrResult: string) =>
    navigation.navigate(
      'Main',
      {
        screen: params?.tab ?? 'Home',
        params: { screen: 'Send', params: { qrResult }, initial: false },
      },
      { pop: true },
    );

  return <QRScanner onClose={close} onSuccess={openSendForm} form={params} />;
}
