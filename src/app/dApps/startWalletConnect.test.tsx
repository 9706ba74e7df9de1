import { reportRequest } from '@/platform/http/reconnections';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { startWalletConnect } from './startWalletConnect';

test('once the network is back, dApps are connected again, as the automatic attempts may have ended', () => {
  jest.spyOn(WalletConnectService.prototype, 'initialize').mockReturnValue();
  const reconnect = jest.spyOn(WalletConnectService.prototype, 'reconnect').mockReturnValue();
  startWalletConnect();
  reportRequest(false);
  expect(reconnect).not.toHaveBeenCalled();
  reportRequest(true);
  expect(reconnect).toHaveBeenCalledTimes(1);
});
