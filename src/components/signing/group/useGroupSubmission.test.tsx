import { act, renderHook, waitFor } from '@testing-library/react-native';

import { useVisibility } from '@/components/hooks/useVisibility';
import { showDialog } from '@/platform/dialogs/dialogs';
import { getNavigationCallbacks } from '@/services/authorisation/navigationCallbacks';
import type { AccountRecord } from '@/services/model/types';
import { acknowledgeOutcome } from '@/services/transactions/send/journal';
import type { SendOutcome } from '@/services/transactions/send/outcome';
import {
  finishEarlierGroup,
  lookUpEarlierGroup,
  submitSignedGroup,
} from '@/services/transactions/send/signedGroups';
import { useGroupSubmission } from './useGroupSubmission';

const mockNavigation = { navigate: jest.fn(), goBack: jest.fn(), isFocused: () => true };
jest.mock('@react-navigation/native', () => ({ useNavigation: () => mockNavigation }));
jest.mock('@/components/hooks/useVisibility', () => ({ useVisibility: jest.fn() }));
jest.mock('@/components/signing/useSigner', () => ({ useSigner: () => ({ place: 'phone' }) }));
jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
jest.mock('@/services/transactions/send/journal', () => ({ acknowledgeOutcome: jest.fn() }));
jest.mock('@/services/transactions/send/signedGroups', () => ({
  finishEarlierGroup: jest.fn(),
  giveUpEarlierGroup: jest.fn(),
  lookUpEarlierGroup: jest.fn(),
  submitSignedGroup: jest.fn(),
}));

const sent: SendOutcome = { status: 'sent', isConfirmed: true, transactionId: 'ID' };
const patience = { timeout: 30_000 };
const onSent = jest.fn();

const open = () =>
  renderHook(
    (address: string) =>
      useGroupSubmission({
        purpose: 'swap',
        networkId: 'zun-mainnet',
        account: { address } as AccountRecord,
      }),
    { initialProps: 'A' },
  );

/** Gives what the signing screen does once the user has signed. */
async function review({ result }: Awaited<ReturnType<typeof open>>, check?: () => Promise<void>) {
  await waitFor(() => expect(result.current.canOffer).toBe(true), patience);
  result.current.review({ transactions: ['plain'], title: 'Confirm', check, onSent });
  const { onSuccess } = getNavigationCallbacks(
    mockNavigation.navigate.mock.lastCall[1].callbackId,
  )!;
  return () =>
    act(async () => onSuccess({ success: true, signedTransactions: ['signed'] }, () => {}));
}

const see = (isVisible: boolean) =>
  jest.mocked(useVisibility).mockReturnValue({ isVisible } as never);

beforeEach(() => {
  jest.resetAllMocks();
  see(false);
  jest.mocked(submitSignedGroup).mockResolvedValue(sent);
});

test('a success behind the lock is told, and forgotten, only when the screen is seen again', async () => {
  const hook = await open();
  await (
    await review(hook)
  )();
  expect([onSent, acknowledgeOutcome].flatMap((call) => jest.mocked(call).mock.calls)).toEqual([]);
  expect(hook.result.current.canOffer).toBe(false);

  see(true);
  await hook.rerender('A');
  expect(onSent.mock.calls).toEqual([['ID']]);
  expect(acknowledgeOutcome).toHaveBeenCalledWith(sent);
});

test('who has left the screen is told in a dialog', async () => {
  const hook = await open();
  const sign = await review(hook);
  await hook.unmount();
  await sign();
  expect(jest.mocked(showDialog).mock.calls.map(([title]) => title)).toEqual(['Swap Sent!']);
  expect(onSent).not.toHaveBeenCalled();
});

test('who stops waiting is told that the fate of the swap is open', async () => {
  const hook = await open();
  const sign = await review(hook);
  const unknown: SendOutcome = { status: 'unknown', transactionId: 'ID' };
  jest.mocked(submitSignedGroup).mockImplementation(async ({ callbacks }) => {
    hook.result.current.stopWaiting();
    expect(callbacks!.signal!.aborted).toBe(true);
    return unknown;
  });
  await sign();
  expect(hook.result.current).toMatchObject({ isBusy: false, unsettled: unknown });
  expect(jest.mocked(showDialog).mock.lastCall![0]).toBe('Not Confirmed Yet');
});

test('what should not be sent any more once it is signed is not sent', async () => {
  const sign = await review(await open(), () => Promise.reject(new Error('It pays nothing now.')));
  await sign();
  expect(submitSignedGroup).not.toHaveBeenCalled();
  expect(showDialog).toHaveBeenCalledWith(
    'Swap Failed',
    'It pays nothing now.\n\nNothing was sent.',
  );
});

test('an open group is not submitted unasked, and holds up its own account and no other', async () => {
  jest
    .mocked(lookUpEarlierGroup)
    .mockImplementation(async ({ address }) =>
      address === 'A' ? { status: 'unknown', transactionId: 'OLD' } : undefined,
    );
  const { result, rerender } = await open();
  await waitFor(() => expect(result.current.unsettled).toBeDefined(), patience);
  result.current.review({ transactions: ['plain'], title: 'Confirm', onSent });
  expect(mockNavigation.navigate).not.toHaveBeenCalled();
  expect(finishEarlierGroup).not.toHaveBeenCalled();

  await rerender('B');
  await waitFor(() => expect(result.current.canOffer).toBe(true), patience);
});
