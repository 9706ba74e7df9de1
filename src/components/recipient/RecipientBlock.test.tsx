import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { IlumoService } from '@/services/network/names/ilumo';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { RecipientBlock } from './RecipientBlock';

jest.mock('./AccountRecipientModal', () => ({ AccountRecipientModal: () => null }));

const searchNames = jest.spyOn(IlumoService.prototype, 'searchNames');
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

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
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const isWrong = () => screen.queryByText('Name not found') !== null;

test('says what is wrong with the recipient after a pause, also while the field has the focus', async () => {
  searchNames.mockResolvedValue([]);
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

test('calls nothing wrong while the user chooses from the suggested names', async () => {
  searchNames.mockResolvedValue([{ name: 'carol.zun', address: 'A'.repeat(58) }]);
  const { rerender } = await render(block(''), { wrapper: ThemeProvider });
  await fireEvent(screen.getByLabelText('Recipient'), 'focus');
  await rerender(block('car'));
  await pass(10_000);
  expect(screen.getByText('carol.zun')).toBeOnTheScreen();
  expect(isWrong()).toBe(false);
  await fireEvent(screen.getByLabelText('Recipient'), 'blur');
  expect(isWrong()).toBe(true);
});
