import { render, screen } from '@testing-library/react-native';
import { MnemonicDisplay } from './MnemonicDisplay';

beforeEach(() => jest.spyOn(console, 'warn').mockReturnValue()); // there is no theme provider here

test('a hidden phrase is not rendered at all and cannot be copied', async () => {
  const phrase = <MnemonicDisplay mnemonic="legal winner thank" showCopyButton />;
  const { rerender } = await render(phrase);
  expect(screen.getByText('winner')).toBeOnTheScreen();
  expect(screen.getByText('Copy to Clipboard')).toBeOnTheScreen();

  await rerender(<MnemonicDisplay mnemonic="legal winner thank" showCopyButton isBlurred />);
  expect(JSON.stringify(screen.toJSON())).not.toMatch(/legal|winner|thank/);
  expect(screen.queryByText('Copy to Clipboard')).toBeNull();
});
