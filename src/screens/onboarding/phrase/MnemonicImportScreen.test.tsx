import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';

import { person } from '~/devnet/people';
import { InScreen } from '~/tests/support/InScreen';
import { MnemonicImportScreen } from './MnemonicImportScreen';

jest.mock('@/stores/auth/AuthProvider', () => ({
  useAuth: () => ({ authState: { hasPin: true } }),
}));

const words = person('alice').mnemonic.split(' ');
const enter = (number: number, text: string) =>
  fireEvent.changeText(screen.getByLabelText(`Word ${number}`, { exact: true }), text);
const notes = () =>
  screen.queryAllByText(/^If somebody|^Phrases of/).map(({ props }) => props.children);

beforeEach(() =>
  render(
    <InScreen>
      <MnemonicImportScreen />
    </InScreen>,
  ),
);

test('a pasted phrase may belong to somebody else, or to another wallet', async () => {
  for (const count of [12, 24]) {
    await enter(1, words.slice(0, count).join(' '));
    expect(notes()).toEqual([expect.stringContaining(`Phrases of ${count} words`)]);
  }
  await enter(25, words[24]!);
  expect(notes()).toEqual([expect.stringMatching(/somebody sent you/)]);
});

test('nobody who types a phrase is warned, unless it ends after 12 or 24 words', async () => {
  const closeKeyboard = () => act(async () => DeviceEventEmitter.emit('keyboardDidHide', {}));
  const found: Record<number, string[]> = {};
  for (const [i, word] of words.entries()) {
    await enter(i + 1, word);
    expect(notes()).toEqual([]);
    await closeKeyboard();
    if (notes().length > 0) found[i + 1] = notes();
  }
  expect(found).toEqual({
    12: [expect.stringContaining('Phrases of 12 words')],
    24: [expect.stringContaining('Phrases of 24 words')],
  });
});
