import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import * as trial from '@/services/updates/trial';
import { useUpdateStore } from '@/stores/updateStore';
import { ErrorBoundary } from './ErrorBoundary';

const press = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));

test('a failure that takes the app along leaves ways out: an update, and another try', async () => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  const failed = jest.spyOn(trial, 'endTrialAsFailed').mockResolvedValue();
  const check = jest.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  const install = jest.fn(async () => {});
  useUpdateStore.setState({ checkForUpdate: check, downloadAndInstall: install });
  let isBroken = true;
  const Home = () => {
    if (isBroken) throw new Error('No home');
    return <Text>Balances</Text>;
  };
  await render(
    <ErrorBoundary>
      <Home />
    </ErrorBoundary>,
  );
  await screen.findByText('No home');

  await press('No Update Yet: Look Again');
  await press('Install the Update');
  await screen.findByRole('button', { name: 'Not Installed: Look Again' });
  expect(install).toHaveBeenCalledTimes(1);
  expect(failed).toHaveBeenCalledWith(new Error('No home'));

  isBroken = false;
  await press('Try Again');
  await screen.findByText('Balances');
});
