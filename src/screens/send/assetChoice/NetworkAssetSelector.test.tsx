import { fireEvent, render, screen } from '@testing-library/react-native';

import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import type { SendAssetOption } from '@/screens/send/form/assetOptions';
import { NetworkAssetSelector, type NetworkAssetSelectorProps } from './NetworkAssetSelector';

const coin = (networkId: SendAssetOption['networkId'], symbol: string): SendAssetOption => ({
  networkId,
  assetId: 0,
  assetType: 'asa',
  decimals: 6,
  balance: 5_000_000n,
  symbol,
  name: symbol,
});
const zun = coin('zun-mainnet', 'ZUN');
const algo = coin('algorand-mainnet', 'ALGO');

async function show(props: Partial<NetworkAssetSelectorProps>) {
  const onSelect = jest.fn();
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <NetworkAssetSelector options={[zun, algo]} onSelect={onSelect} {...props} />
    </ThemeContext.Provider>,
  );
  return onSelect;
}

test('of two coins with the same id, the one on the selected network is marked', async () => {
  const onSelect = await show({ selectedAssetId: 0, selectedNetworkId: 'algorand-mainnet' });
  expect(screen.getByRole('radio', { name: /^ALGO on Algorand/ })).toBeChecked();
  expect(screen.getByRole('radio', { name: /^ZUN on Zun/ })).not.toBeChecked();
  await fireEvent.press(screen.getByRole('radio', { name: /^ZUN on Zun/ }));
  expect(onSelect).toHaveBeenCalledWith('zun-mainnet', 0);
});

test('disabled cards do nothing', async () => {
  const onSelect = await show({ disabled: true });
  await fireEvent.press(screen.getByRole('radio', { name: /^ZUN on Zun/ }));
  expect(onSelect).not.toHaveBeenCalled();
});

test('a single option can be selected, unless it already is', async () => {
  await show({ options: [zun], selectedAssetId: 0, selectedNetworkId: 'zun-mainnet' });
  expect(screen.getByText('5 ZUN')).toBeOnTheScreen();
  expect(screen.queryByRole('radio')).toBeNull();
  await screen.unmount();

  const onSelect = await show({ options: [zun] });
  await fireEvent.press(screen.getByRole('radio'));
  expect(onSelect).toHaveBeenCalledWith('zun-mainnet', 0);
});
