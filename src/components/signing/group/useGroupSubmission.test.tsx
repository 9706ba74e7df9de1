import { act, renderHook, waitFor } from '@testing-library/react-native';

import { useVisibility } from '@/components/hooks/useVisibility';
import { showDialog } from '@/platform/dialogs/dialogs';
import { getNavigationCallbacks } from '@/services/authorisation/navigationCallbacks';
import type { AccountRecord } from '@/services/model/types';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';
import {
  findEarlierGroup,
  giveUpGroup,
  submitSignedGroup,
} from '@/services/transactions/send/signedGroups';
import { useWaitingCard } from '@/components/signing/outcome/whileWaiting';
import { finishTransaction } from '@/services/transactions/send/finishTransaction';
import { useGroupSubmission } from './useGroupSubmission';

const mockNavigation = { navigate: jest.fn(), goBack: jest.fn(), isFocused: () => true };
jest.mock('@react-navigation/native', () => ({ useNavigation: () => mockNavigation }));
jest.mock('@/components/hooks/useVisibility', () => ({ useVisibility: jest.fn() }));
jest.mock('@/components/signing/useSigner', () => ({ useSigner: () => ({ place: 'phone' }) }));
jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
jest.mock('@/services/transactions/send/signedGroups', () => ({
  giveUpGroup: jest.fn(),
  findEarlierGroup: jest.fn(),
  submitSignedGroup: jest.fn(),
}));
jest.mock('@/services/transactions/send/finishTransaction', () => ({
  finishTransaction: jest.fn(),
}));

const sent: SendOutcome = { status: 'confirmed', transactionId: 'ID' };
const waitOptions = { timeout: 30_000 };
const onSent = jest.fn();

const onSettled = jest.fn();

const open = () =>
  renderHook(
    (address: string) =>
      useGroupSubmission({
        purpose: 'swap',
        networkId: 'zun-mainnet',
        account: { address } as AccountRecord,
        waitingTexts: {},
        onSettled,
      }),
    { initialProps: 'A' },
  );

/** Opens the signing screen, and returns a function that signs there. */
async function review({ result }: Awaited<ReturnType<typeof open>>, check?: () => Promise<void>) {
  await waitFor(() => expect(result.current.canSubmit).toBe(true), waitOptions);
  result.current.review({ transactions: ['plain'], title: 'Confirm', check, onSent });
  const { onSuccess } = getNavigationCallbacks(
    mockNavigation.navigate.mock.lastCall[1].callbackId,
  )!;
  return () =>
    act(async () => onSuccess({ success: true, signedTransactions: ['signed'] }, () => {}));
}

const setVisible = (isVisible: boolean) =>
  jest.mocked(useVisibility).mockReturnValue({ isVisible } as never);

beforeEach(() => {
  jest.resetAllMocks();
  setVisible(false);
  jest.mocked(submitSignedGroup).mockResolvedValue(sent);
});

test('a success while the app is locked is reported only when the screen is visible again', async () => {
  const hook = await open();
  await (
    await review(hook)
  )();
  expect(onSent).not.toHaveBeenCalled();
  expect(hook.result.current.canSubmit).toBe(false);

  setVisible(true);
  await hook.rerender('A');
  expect(onSent.mock.calls).toEqual([['ID']]);
});

test('a dialog reports the success after the user has left the screen', async () => {
  const hook = await open();
  const sign = await review(hook);
  await hook.unmount();
  await sign();
  expect(jest.mocked(showDialog).mock.calls.map(([title]) => title)).toEqual(['Swap Sent!']);
  expect(onSent).not.toHaveBeenCalled();
});

test('after the user stops waiting, a dialog says that the swap is not confirmed yet', async () => {
  const hook = await open();
  const sign = await review(hook);
  const unknown: SendOutcome = { status: 'unknown', transactionId: 'ID' };
  jest.mocked(submitSignedGroup).mockImplementation(async ({ callbacks }) => {
    useWaitingCard.getState().card!.stop();
    expect(callbacks!.signal!.aborted).toBe(true);
    return unknown;
  });
  await sign();
  expect(jest.mocked(showDialog).mock.lastCall![0]).toBe('Not Confirmed Yet');
  const { isBusy, unclearOutcome } = hook.result.current;
  expect(isBusy).toBe(false);
  // The page has a button "Finish This Swap", but none to "try again"
  expect(describeOutcome(unclearOutcome!, 'swap').message).toMatch(
    /^You made this swap at .*Finish it before you make another\.$/,
  );
});

test('a group is not submitted if its last check fails after signing', async () => {
  const sign = await review(await open(), () => Promise.reject(new Error('It pays nothing now.')));
  await sign();
  expect(submitSignedGroup).not.toHaveBeenCalled();
  expect(showDialog).toHaveBeenCalledWith(
    'Swap Failed',
    'It pays nothing now.\n\nNothing was sent.',
  );
});

const unclear = {
  status: 'unknown',
  isEarlier: true,
  transactionId: 'OLD',
  sentAt: Date.now(),
} as const;

test('whoever goes on while an earlier group is given up stays where they are', async () => {
  jest.mocked(findEarlierGroup).mockResolvedValue(unclear);
  jest.mocked(giveUpGroup).mockResolvedValue(0);
  const hook = await open();
  const { result } = hook;
  await waitFor(() => expect(result.current.unclearOutcome).toBeDefined(), waitOptions);
  await act(() => result.current.giveUpEarlier());
  expect(onSettled).not.toHaveBeenCalled();
  setVisible(true);
  await hook.rerender('A');
  expect(onSettled).toHaveBeenCalledTimes(1);

  await hook.rerender('B');
  await waitFor(() => expect(result.current.unclearOutcome).toBeDefined(), waitOptions);
  const { giveUpEarlier } = result.current;
  await hook.unmount();
  await act(() => giveUpEarlier());
  expect(jest.mocked(showDialog).mock.lastCall![0]).toBe('Given Up');
  expect(onSettled).toHaveBeenCalledTimes(1);
});

test('a page that calls a swap "on its way" no longer does so once it has not gone through after all', async () => {
  jest.mocked(findEarlierGroup).mockResolvedValue({ ...unclear, status: 'pending' });
  const { result } = await open();
  await waitFor(() => expect(result.current.unclearOutcome).toBeDefined(), waitOptions);
  jest.mocked(findEarlierGroup).mockResolvedValue(undefined);
  const expired = { transactionId: 'OLD', address: 'A', status: 'expired' } as const;
  await act(async () => lateOutcomes.emit('corrected', expired));
  await waitFor(() => expect(result.current.canSubmit).toBe(true), waitOptions);
  expect(result.current.unclearOutcome).toBeUndefined();
});

test('a pending group is not submitted again unless the user asks, and blocks only its own account', async () => {
  jest
    .mocked(findEarlierGroup)
    .mockImplementation(async ({ address }) => (address === 'A' ? unclear : undefined));
  const { result, rerender } = await open();
  await waitFor(() => expect(result.current.unclearOutcome).toBeDefined(), waitOptions);
  result.current.review({ transactions: ['plain'], title: 'Confirm', onSent });
  expect(mockNavigation.navigate).not.toHaveBeenCalled();
  expect(finishTransaction).not.toHaveBeenCalled();
  const { transactionId, sentAt } = unclear;
  jest.mocked(finishTransaction).mockResolvedValue({ transactionId, sentAt, status: 'confirmed' });
  await act(async () => result.current.finishEarlier());
  expect(jest.mocked(finishTransaction).mock.lastCall![0]).toBe('OLD');
  expect(jest.mocked(showDialog).mock.lastCall![0]).toBe('Swap Sent!');
  expect(result.current.unclearOutcome).toBeUndefined();

  await rerender('B');
  await waitFor(() => expect(result.current.canSubmit).toBe(true), waitOptions);
});

test.each([
  ['Swap Again', { content: 'A', repeats: 'OLD' }],
  ['Cancel', undefined],
])(
  'an equal swap of the last day is only repeated after "Swap Again": %s',
  async (answer, next) => {
    const sentAt = new Date().setHours(14, 3);
    const earlier = { status: 'confirmed', isEarlier: true, transactionId: 'OLD', sentAt } as const;
    jest
      .mocked(findEarlierGroup)
      .mockImplementation(async ({ content }) => (content === 'A' ? earlier : undefined));
    const { result } = await open();
    const { confirmRepetition } = result.current;
    expect(await confirmRepetition({ content: 'B' }, '')).toEqual({ content: 'B' });
    const choice = confirmRepetition({ content: 'A' }, 'swapped 1 ZUN for UNIT');
    await waitFor(() => expect(showDialog).toHaveBeenCalled(), waitOptions);
    const [, message, buttons] = jest.mocked(showDialog).mock.lastCall!;
    expect(message).toMatch(/^You swapped 1 ZUN for UNIT at \d+:03.*\. It has gone through\.$/);
    buttons!.find(({ text }) => text === answer)!.onPress!();
    expect(await choice).toEqual(next);
  },
);

test('an equal swap that is still on its way is shown before the user signs another', async () => {
  const pending = { ...unclear, status: 'pending' } as const;
  jest
    .mocked(findEarlierGroup)
    .mockImplementation(async ({ content }) => (content === 'A' ? pending : undefined));
  const { result } = await open();
  await waitFor(() => expect(result.current.canSubmit).toBe(true), waitOptions);
  const next = await act(() => result.current.confirmRepetition({ content: 'A' }, ''));
  expect(next).toBeUndefined();
  await waitFor(() => expect(result.current.unclearOutcome).toEqual(pending), waitOptions);
  expect(result.current.canSubmit).toBe(false);
});
