import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { WaitingForConfirmationModal } from './WaitingForConfirmationModal';

test('a slow network offers a way out after ten seconds, counted from the start of each wait', async () => {
  jest.useFakeTimers();
  const onStopWaiting = jest.fn();
  const show = (visible: boolean) => (
    <WaitingForConfirmationModal visible={visible} onStopWaiting={onStopWaiting} />
  );
  const wait = (ms: number) => act(async () => jest.advanceTimersByTime(ms));
  const button = () => screen.queryByRole('button', { name: 'Stop Waiting' });

  const { rerender } = await render(show(false));
  await wait(60_000);
  await rerender(show(true));
  await wait(5000);
  expect(button()).toBeNull();
  await wait(5000);
  await fireEvent.press(button()!);
  expect(onStopWaiting).toHaveBeenCalledTimes(1);

  await rerender(show(false));
  await rerender(show(true));
  expect(button()).toBeNull();
  jest.useRealTimers();
});
