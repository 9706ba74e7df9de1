import { act, renderHook, waitFor } from '@testing-library/react-native';

import { person } from '~/devnet/people';
import { IlumoService } from '@/services/network/names/ilumo';
import { NetworkId } from '@/services/network/networks';
import { newFriend } from '@/services/friends/friend';
import { writeFriends } from '@/services/friends/storedFriends';
import { pickedRecipient, type RecipientField } from './recipient';
import { useNameSuggestions } from './useNameSuggestions';
import { type Recipient, useRecipient } from './useRecipient';

const [bob, giver, nobody] = ['bob', 'carol', 'nobody'].map((name) => person(name).address) as [
  string,
  string,
  string,
];

beforeEach(() => {
  jest
    .spyOn(IlumoService.prototype, 'findAddress')
    .mockImplementation(async (name) =>
      /^bob(\.zun)?$/i.test(name) ? { name: 'bob.zun', address: bob } : null,
    );
});
afterEach(async () => {
  jest.restoreAllMocks();
  await writeFriends([]);
});

test.each([
  ['the friend bob.zun', pickedRecipient(bob, 'bob.zun', true), { name: 'bob.zun' }],
  ['a friend Bob with the address of somebody else', pickedRecipient(giver, 'Bob', true), 'moved'],
  ['an own account bob.zun that is not his', pickedRecipient(giver, 'bOb.zun'), 'moved'],
  ['a friend with a Cyrillic letter', pickedRecipient(giver, 'b\u043Eb.zun', true), 'nobody’s'],
  ['an own account', pickedRecipient(giver, 'Bob'), { label: 'Bob', unverifiedName: '' }],
])('%s', async (_, field, expected) => {
  const { result } = await renderHook(() => useRecipient(field, NetworkId.ZUN_MAINNET));
  await waitFor(() => expect(result.current.isResolving).toBe(false));
  const { address, name, label, unverifiedName, moved } = result.current;
  if (typeof expected === 'string') {
    expect(address).toBeUndefined();
    expect(moved).toMatchObject({
      name: expect.stringMatching(/^[^A-Z]+$/),
      address: giver,
      movedTo: expected === 'moved' ? bob : undefined,
    });
  } else expect({ name, label, unverifiedName }).toEqual(expected);
});

test('a friend can be paid while the name service is down', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  jest.spyOn(IlumoService.prototype, 'findAddress').mockRejectedValue(new Error('down'));
  const friend = pickedRecipient(bob, 'bob.zun', true);
  const { result } = await renderHook(() => useRecipient(friend, NetworkId.ZUN_MAINNET));
  await waitFor(() => expect(result.current.isResolving).toBe(false));
  expect(result.current).toMatchObject({ address: bob });
  expect(result.current.moved).toBeUndefined();
});

test.each<[string, RecipientField]>([
  ['typed', { text: 'Bob.zun' }],
  ['typed in part', { text: 'bob' }],
  ['suggested', { text: 'bob.zun', known: { address: bob, name: 'bob.zun' } }],
  ['in a link of the new owner', { text: bob, known: { address: bob, unverifiedName: 'bob.zun' } }],
  [
    'in a link of anybody else',
    { text: nobody, known: { address: nobody, unverifiedName: 'bob.zun' } },
  ],
])(
  'a name that now belongs to another address than the friend’s is no recipient: %s',
  async (_, field) => {
    await writeFriends([newFriend({ name: 'bob.zun', address: giver })]);
    const { result } = await renderHook(() => useRecipient(field, NetworkId.ZUN_MAINNET));
    await waitFor(() => expect(result.current.moved).toBeDefined());
    expect(result.current).toMatchObject({
      moved: { name: 'bob.zun', address: giver, movedTo: bob },
    });
    expect(result.current.address).toBeUndefined();
  },
);

test('a name that could not be looked up is found once the network is back', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockReturnValue();
  const lookUp = jest.spyOn(IlumoService.prototype, 'findAddress');
  lookUp.mockRejectedValueOnce(new Error('lost'));
  const { result } = await renderHook(() =>
    useRecipient({ text: 'bob.zun' }, NetworkId.ZUN_MAINNET),
  );
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  await pass(1000);
  expect(result.current).toMatchObject({ canRetry: true, error: 'Failed to resolve' });
  await pass(20_000);
  await pass(1000);
  expect(result.current).toMatchObject({ address: bob });
  await pass(40_000);
  expect(lookUp).toHaveBeenCalledTimes(2);
  jest.useRealTimers();
});

test.each([
  ['with invisible characters around it', ` \u200B${bob}\u2060\n`, bob],
  ['as “Share Address” writes it', `My Zun wallet address: ${bob}\n`, bob],
  ['with a note, which must not get lost', `My Zun wallet address: ${bob} note 4711`, undefined],
])('an address %s', async (_, text, address) => {
  const { result } = await renderHook(() => useRecipient({ text }, NetworkId.ZUN_MAINNET));
  expect(result.current.address).toBe(address);
});

describe('suggestions', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  const type = (text: string): Recipient => ({ text, isResolving: false, tryAgain() {} });
  const open = (initialProps: Recipient) =>
    renderHook((recipient: Recipient) => useNameSuggestions(recipient, NetworkId.ZUN_MAINNET), {
      initialProps,
    });

  test('stay while the next ones are searched, but not after the field was emptied', async () => {
    const search = jest.spyOn(IlumoService.prototype, 'searchNames');
    search.mockImplementation(async (query) =>
      [
        { name: 'carol.zun', address: giver },
        { name: 'carl.zun', address: bob },
      ].filter(({ name }) => name.startsWith(query)),
    );
    const { result, rerender } = await open(type('car'));
    const names = () => result.current.names.map(({ name }) => name);
    const wait = () => act(() => jest.advanceTimersByTimeAsync(1000));
    await wait();
    expect(names()).toEqual(['carol.zun', 'carl.zun']);
    await rerender(type('caro'));
    expect(names()).toEqual(['carol.zun', 'carl.zun']);
    await wait();
    expect(names()).toEqual(['carol.zun']);
    await rerender({ ...type('carol.z'), isResolving: true }); // perhaps a complete name
    await wait();
    expect(names()).toEqual(['carol.zun']);
    await rerender(type(''));
    expect(names()).toEqual([]);
    await rerender(type('bo'));
    expect(names()).toEqual([]);
  });

  test('for a complete name only appear after its lookup has found nothing', async () => {
    const search = jest.spyOn(IlumoService.prototype, 'searchNames').mockResolvedValue([]);
    const typed = { ...type('bob.zun'), isResolving: true };
    const { rerender } = await open(typed);
    await act(() => jest.advanceTimersByTimeAsync(1000));
    expect(search).not.toHaveBeenCalled();
    await rerender({ ...typed, isResolving: false, error: 'Name not found' });
    await act(() => jest.advanceTimersByTimeAsync(1000));
    expect(search).toHaveBeenCalledWith('bob.zun');
  });
});
