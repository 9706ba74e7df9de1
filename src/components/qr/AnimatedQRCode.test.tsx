import { act, render, screen } from '@testing-library/react-native';
import { authStore } from '@/stores/auth/lockState';
import { AnimatedQRCode } from './AnimatedQRCode';

afterEach(() => {
  jest.useRealTimers();
});

test('the codes of a long text change, but not while nobody sees them', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockReturnValue(); // there is no theme
  await render(<AnimatedQRCode data={'A long text. '.repeat(100)} />);
  const changes = async () => {
    const before = screen.getByText(/^Frame/).props.children;
    await act(async () => jest.advanceTimersByTime(300));
    return screen.getByText(/^Frame/).props.children !== before;
  };
  expect(await changes()).toBe(true);
  await act(async () => authStore.setState({ isLocked: true }));
  expect(await changes()).toBe(false);
  await act(async () => authStore.setState({ isLocked: false }));
  expect(await changes()).toBe(true);
});
