/*
 * Checks that `lazyComponent` skips the fallback for code that is already loaded, and that a
 * component loaded during rendering isn't mounted anew later.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';
import { lazyComponent } from './lazyComponent';

/**
 * The count is local state, so a remount would show as a return to 0 taps.
 */
function Counter() {
  const [taps, setTaps] = useState(0);
  return <Text onPress={() => setTaps(taps + 1)}>{`${taps} taps`}</Text>;
}

const Fallback = jest.fn(() => <Text>Loading</Text>);
/**
 * Each test needs its own lazy component, as a loaded one remembers its code and would skip the
 * fallback.
 */
const lazyCounter = () => lazyComponent('Counter', async () => ({ Counter }), { Fallback });

beforeEach(() => Fallback.mockClear());

test('a loaded component renders without its fallback', async () => {
  const Loaded = lazyCounter();
  await Loaded.preload();
  await render(<Loaded />);
  expect(screen.getByText('0 taps')).toBeOnTheScreen();
  expect(Fallback).not.toHaveBeenCalled();
});

test('a component that is loaded when it renders keeps its state', async () => {
  const Lazy = lazyCounter();
  const { rerender } = await render(<Lazy />);
  expect(Fallback).toHaveBeenCalled();
  await fireEvent.press(await screen.findByText('0 taps'));
  await rerender(<Lazy />);
  expect(screen.getByText('1 taps')).toBeOnTheScreen();
});
