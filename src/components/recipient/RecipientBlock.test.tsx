import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { ThemeProvider } from '@/theme/ThemeProvider';
import { RecipientBlock } from './RecipientBlock';

jest.mock('./AccountRecipientModal', () => ({ AccountRecipientModal: () => null }));

afterEach(() => jest.useRealTimers());

test('says what is wrong with the recipient after a pause, also while the field has the focus', async () => {
  jest.useFakeTimers();
  const block = (text: string) => (
    <RecipientBlock
      title="Recipient"
      placeholder="Address"
      field={{ text }}
      recipient={{ text, error: 'Name not found', isResolving: false, tryAgain() {} }}
      networkId="zun-mainnet"
      onChange={() => {}}
      disabled={false}
    />
  );
  const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));
  const isWrong = () => screen.queryByText('Name not found') !== null;

  const { rerender } = await render(block(''), { wrapper: ThemeProvider });
  await fireEvent(screen.getByLabelText('Recipient'), 'focus');
  for (const text of ['carol', 'carol.z']) {
    await rerender(block(text));
    await pass(2000);
    expect(isWrong()).toBe(false);
  }
  await pass(1000);
  expect(isWrong()).toBe(true);
});
