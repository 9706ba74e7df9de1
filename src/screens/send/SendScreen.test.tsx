import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';

import { person } from '~/devnet/people';
import { button, mockSendServices, open, pass, type } from '~/tests/support/sendScreen';
import { mockBalances, balanceOf, deferred } from '~/tests/support/walletFixture';
import { IlumoService } from '@/services/network/names/ilumo';
import { NetworkId } from '@/services/network/networks';
import type { NFTToken } from '@/services/nft/types';
import type { NameInfo } from '@/services/network/types';
import * as signers from '@/services/secure/signers';
import { TransactionService } from '@/services/transactions/TransactionService';
import { useNetworkStore } from '@/stores/networkStore';
import { useWalletStore } from '@/stores/walletStore';

jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));

const [bob, carol] = [person('bob').address, person('carol').address];
const typeRecipient = (text: string) => type('Recipient Address or Name', text);
const press = () => fireEvent.press(button());

const nameInfo = (name: string, address: string): NameInfo => ({ name, address });

mockSendServices();

/** Name lookups stay pending until the test resolves them with the returned function. */
function mockPendingLookups() {
  const answers = new Map<string, ReturnType<typeof deferred<NameInfo | null>>>();
  jest.spyOn(IlumoService.prototype, 'findAddress').mockImplementation((name) => {
    const answer = deferred<NameInfo | null>();
    answers.set(name, answer);
    return answer.promise;
  });
  return (name: string, address: string) =>
    act(async () => answers.get(name)!.resolve(nameInfo(name, address)));
}

test('without an account the screen says so, and does not show a loading state', async () => {
  await open();
  await act(async () => useWalletStore.setState({ wallet: null }));
  expect(screen.getByText('No account selected')).toBeOnTheScreen();
  expect(button()).toBeDisabled();
  await pass(1_000);
  expect(screen.queryByText('Updating your balance...')).toBeNull();
});

test('an account that becomes active elsewhere doesn’t pay what was begun with another one', async () => {
  const { accounts, navigation } = await open();
  const { wallet } = useWalletStore.getState();
  const openChatOf = (account: number) =>
    act(async () =>
      useWalletStore.setState({
        wallet: { ...wallet!, activeAccountId: accounts[account]!.id },
      }),
    );
  const payer = (name: string) =>
    screen.findByLabelText(`Account selector. Current account: ${name}`);
  await openChatOf(1);
  await payer('Account 2');
  await typeRecipient(bob);
  await type('Amount (ZUN)', '1');
  await openChatOf(0);
  await payer('Account 2');
  await screen.findByText(/^Max/);
  await press();
  await waitFor(() =>
    expect(navigation.getCurrentRoute()!.params).toMatchObject({
      fromAccount: { label: 'Account 2' },
    }),
  );
  await act(async () => navigation.goBack());

  // Chosen in the form, although it is the active one already
  await fireEvent.press(screen.getAllByRole('button', { name: /^Account 1, / })[0]!);
  await payer('Account 1');
});

test.each([
  ['loses the line that the keyboard’s return key adds', {}, '4711'],
  ['stays as it is if a link requires it', { note: ' 4711\n', isXnote: true }, ' 4711\n'],
])('the note %s', async (_, link, note) => {
  const { navigation } = await open({ recipient: bob, amount: '1000000', ...link });
  if (!('note' in link)) await type('Note (Optional)', '4711\n');
  await press();
  await waitFor(() => expect(navigation.getCurrentRoute()!.params).toMatchObject({ note }));
});

test('whoever writes a note learns that it is public', async () => {
  await open();
  const isPublic = () => screen.queryByText(/^Everyone can read it/);
  expect(isPublic()).toBeNull();
  await fireEvent(screen.getByLabelText('Note (Optional)'), 'focus');
  expect(isPublic()).toBeOnTheScreen();
  await fireEvent(screen.getByLabelText('Note (Optional)'), 'blur');
  expect(isPublic()).toBeNull();
});

test('a balance that could not be loaded is reported, and not treated as empty', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockImplementation();
  await open(undefined, () => Promise.reject(new Error('Network request failed')));
  await pass(60_000);
  await type('Amount (ZUN)', '1');
  await typeRecipient(bob);
  await pass(500);
  expect(screen.queryByText(/^Max/)).toBeNull();
  await press();
  await pass(0);
  expect(alert.mock.calls[0]!.slice(0, 2)).toEqual([
    'Error',
    'Your balance could not be loaded. Check your connection.',
  ]);
});

test('a balance that takes long to update is marked until then', async () => {
  const { accounts } = await open();
  const answer = deferred<void>();
  mockBalances((address) => answer.promise.then(() => balanceOf(address, 1_000_000n)));
  await pass(5_000);
  void useWalletStore.getState().loadMultiNetworkBalance(accounts[0]!.id);
  await pass(2_000);
  expect(screen.getByText('Updating your balance...')).toBeOnTheScreen();
  await type('Amount (ZUN)', '1');
  expect(screen.getByText(/^Max: .+ \(updating\)$/)).toBeOnTheScreen();
  answer.resolve();
  await pass(2_000);
  expect(screen.getByText(/^Max: .+ ZUN$/)).toBeOnTheScreen();
});

test('the maximum leaves enough for its own fee, which is higher than that of a small amount', async () => {
  jest
    .spyOn(TransactionService, 'estimateTransactionCost')
    .mockImplementation(async ({ amount }) => ({
      fee: amount > 5_000_000n ? 2000n : 1500n,
      total: 0n,
    }));
  await open();
  await type('Amount (ZUN)', '1');
  await pass(10);
  expect(screen.getByText(/^Max: 8[.]\d*8 ZUN/)).toBeOnTheScreen();
});

test('a resolved address is only used for the text that it was resolved from', async () => {
  const answer = mockPendingLookups();
  const { navigation } = await open();
  await type('Amount (ZUN)', '2.5');

  await typeRecipient('bob.zun');
  await pass(500);
  await typeRecipient('carol.zun');
  await answer('bob.zun', bob);
  expect(screen.queryByText(/Resolved/)).toBeNull();
  expect(button()).toBeDisabled();

  await pass(500);
  await answer('carol.zun', carol);
  expect(screen.getByText(/Resolved: carol.zun/)).toBeOnTheScreen();
  await typeRecipient('carol.zu');
  expect(button()).toBeDisabled();

  await typeRecipient('carol.zun');
  await pass(500);
  await answer('carol.zun', carol);
  await press();
  await waitFor(() =>
    expect(navigation.getCurrentRoute()).toMatchObject({
      name: 'TransactionConfirmation',
      params: { recipient: carol, recipientName: 'carol.zun', amount: '2.5', assetType: 'zun' },
    }),
  );
});

test('a label that came with an address is shown as its name once it resolves to that address', async () => {
  const answer = mockPendingLookups();
  await open({ recipient: bob, label: 'bob.zun' });
  expect(screen.queryByText(/bob.zun/)).toBeNull();
  await answer('bob.zun', bob);
  expect(screen.getByText('Resolved: bob.zun → KC7YIE...4M3E')).toBeOnTheScreen();
  // A typed name is looked up again
  await typeRecipient('bob.zun');
  expect(screen.queryByText(/Resolved/)).toBeNull();
});

test.each([
  ['Pay 36E677...4J5E', carol],
  ['Pay KC7YIE...4M3E', bob],
])(
  'when the name belongs to another address, the user must choose before paying: %s',
  async (name, chosen) => {
    const answer = mockPendingLookups();
    // Names exist on the Zun network only, but friends are paid on both
    await open({
      recipient: carol,
      label: 'bob.zun',
      networkId: NetworkId.ALGORAND_MAINNET,
      assetId: 0,
    });
    await type('Amount (ALGO)', '1');
    expect(button()).toBeDisabled();
    await answer('bob.zun', bob);
    expect(screen.getByText(/^bob.zun belongs to KC7YIE...4M3E, not to 36E677/)).toBeOnTheScreen();
    expect(button()).toBeDisabled();
    await fireEvent.press(screen.getByRole('button', { name }));
    expect(screen.getByLabelText('Recipient Address or Name').props.value).toBe(chosen);
    expect(button()).toBeEnabled();
  },
);

test.each([
  ['bob', nameInfo('bob.zun', bob), /^bob belongs to KC7YIE...4M3E, not to 36E677/],
  ['b\u043eb.zun', null, /^b\u043eb.zun is not the registered name of 36E677...4J5E/],
])(
  'warns when a friend’s name does not belong to their address: %s',
  async (label, owner, warning) => {
    jest.spyOn(IlumoService.prototype, 'findAddress').mockResolvedValue(owner);
    await open({ recipient: carol, label, isFriend: true });
    await type('Amount (ZUN)', '1');
    expect(screen.getByText(warning)).toBeOnTheScreen();
    expect(button()).toBeDisabled();
    await fireEvent.press(screen.getByRole('button', { name: 'Pay 36E677...4J5E' }));
    expect(button()).toBeEnabled();
    expect(screen.queryByText(new RegExp(label))).toBeNull();
  },
);

test.each([
  ['typed', () => typeRecipient('bob.zun'), {}],
  ['a friend’s', async () => {}, { recipient: bob, label: 'bob.zun', isFriend: true }],
])(
  'a name that gets another owner while the form is open stops the payment: %s',
  async (_whose, fill, params) => {
    jest.spyOn(Alert, 'alert').mockReturnValue();
    const find = jest.spyOn(IlumoService.prototype, 'findAddress');
    find.mockResolvedValue(nameInfo('bob.zun', bob));
    const { navigation } = await open(params);
    await fill();
    await type('Amount (ZUN)', '1');
    await pass(500);
    expect(screen.getByText('Resolved: bob.zun → KC7YIE...4M3E')).toBeOnTheScreen();

    find.mockResolvedValue(nameInfo('bob.zun', carol));
    await press();
    await screen.findByText(/^bob.zun belongs to 36E677...4J5E, not to KC7/);
    expect(Alert.alert).toHaveBeenCalledTimes(1);
    expect(navigation.getCurrentRoute()!.name).toBe('Send');
    await fireEvent.press(screen.getByRole('button', { name: 'Pay KC7YIE...4M3E' }));
    await press();
    await waitFor(() =>
      expect(navigation.getCurrentRoute()!.params).toMatchObject({ recipient: bob }),
    );
  },
);

test('when the name service does not respond, an address can be paid after a timeout', async () => {
  mockPendingLookups();
  await open({ recipient: carol, label: 'bob.zun' });
  await type('Amount (ZUN)', '1');
  await pass(5000);
  expect(button()).toBeEnabled();
  expect(screen.queryByText(/bob.zun/)).toBeNull();
});

describe('a payment link opened while the form is open', () => {
  const link = { recipient: bob, amount: '5000000', source: 'link' } as const;
  const answer = async (name: string) => {
    const [, , buttons] = jest.mocked(Alert.alert).mock.lastCall!;
    await act(async () => buttons!.find(({ text }) => text === name)!.onPress!());
    await pass(1000);
  };
  const shown = () => screen.getByLabelText('Recipient Address or Name').props.value;

  test.each([
    ['Keep Mine', carol],
    ['Replace', bob],
  ])('asks before it replaces what was typed: %s', async (choice, recipient) => {
    jest.spyOn(Alert, 'alert').mockReturnValue();
    const { navigation } = await open();
    await typeRecipient(carol);
    await act(async () => navigation.setParams(link));
    await pass(1000);
    expect(shown()).toBe(carol);
    await answer(choice);
    expect(shown()).toBe(recipient);
    expect(Alert.alert).toHaveBeenCalledTimes(1);
  });

  test('asks before it replaces a friend who was to be paid', async () => {
    jest.spyOn(Alert, 'alert').mockReturnValue();
    const { navigation } = await open({ recipient: carol });
    await act(async () => navigation.navigate('Send', link));
    expect(shown()).toBe(carol);
    await answer('Replace');
    expect(shown()).toBe(bob);
  });

  test('takes the place of an earlier link', async () => {
    const { navigation } = await open(link);
    expect(screen.getByLabelText('Amount (ZUN)').props.value).toBe('5');
    await act(async () => navigation.navigate('Send', { recipient: carol, source: 'link' }));
    expect(shown()).toBe(carol);
    expect(screen.getByLabelText('Amount (ZUN)').props.value).toBe('');
  });

  test.each(['link', 'scan'] as const)(
    'that names only a recipient changes nothing else: %s',
    async (source) => {
      const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
      const { navigation } = await open({ assetId: 0, networkId: NetworkId.ALGORAND_MAINNET });
      await type('Amount (ALGO)', '5');
      const networkId = NetworkId.ZUN_MAINNET;
      const params = { recipient: bob, networkId, source };
      await act(async () => navigation.navigate('Send', params));
      expect(shown()).toBe(bob);
      expect(screen.getByLabelText('Amount (ALGO)').props.value).toBe('5');
      expect(
        screen.getByText(/asks for a payment on Zun Network, but ALGO is on Algorand/),
      ).toBeOnTheScreen();
      expect(alert).not.toHaveBeenCalled();
    },
  );

  test('that is scanned or opened again changes nothing, and does not ask', async () => {
    const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
    const code = { ...link, networkId: NetworkId.ZUN_MAINNET, source: 'scan' } as const;
    const { navigation } = await open();
    await act(async () => navigation.navigate('Send', { ...code }));
    await act(async () => navigation.navigate('Send', { ...code }));
    await act(async () => navigation.navigate('Send', { ...code, source: 'link' }));
    expect(alert).not.toHaveBeenCalled();
    expect(screen.getByLabelText('Amount (ZUN)').props.value).toBe('5');
  });

  test.each([
    ['Keep Mine', 'Send NFT'],
    ['Replace', 'Send'],
  ])(
    'asks whether a code scanned for the recipient replaces the NFT: %s',
    async (choice, title) => {
      jest.spyOn(Alert, 'alert').mockReturnValue();
      const nftToken = {
        metadata: { name: 'Boat' },
        tokenId: '1',
        contractId: 7,
        networkId: NetworkId.ZUN_MAINNET,
      } as NFTToken;
      const { navigation } = await open({ nftToken, networkId: NetworkId.ZUN_MAINNET });
      const params = { ...link, networkId: NetworkId.ZUN_MAINNET, source: 'scan' } as const;
      await act(async () => navigation.navigate('Send', params));
      expect(shown()).toBe('');
      await answer(choice);
      expect(shown()).toBe(bob);
      expect(screen.getByRole('header', { name: title })).toBeOnTheScreen();
    },
  );
});

test.each([
  [`Pay here${'\u2800'.repeat(40)}Bob`, '“Pay here Bob” → 36E677...4J5E'],
  ['W'.repeat(500), `“${'W'.repeat(39)}…” → 36E677...4J5E`],
  ['KC7YIE...4M3E', '36E677...4J5E'],
  [`${' '.repeat(60)}Bob KC7YIE…4M3E`, '36E677...4J5E'],
])('a link’s label is never shown instead of the address: %j', async (label, shown) => {
  await open({ recipient: carol, label });
  expect(screen.getByText(shown)).toBeOnTheScreen();
});

test.each([
  ['zun-mainnet', 'algorand-mainnet', /Resolved: bob.zun/],
  ['algorand-mainnet', 'zun-mainnet', 'Invalid address: Algorand has no names'],
] as const)(
  'names are looked up on the form’s network (%s), not on the active one (%s)',
  async (networkId, active, text) => {
    jest
      .spyOn(IlumoService.prototype, 'findAddress')
      .mockResolvedValue({ name: 'bob.zun', address: bob });
    await open({ networkId, assetId: 0 });
    await act(() => useNetworkStore.setState({ currentNetwork: active }));
    await typeRecipient('bob.zun');
    await pass(500);
    expect(screen.getByText(text)).toBeOnTheScreen();
  },
);

test.each([
  ['zun-mainnet', /^ALGO on Algorand/],
  ['algorand-mainnet', /^ZUN on Zun/],
] as const)(
  'a name can be paid if the form’s network (%s) or that of the chosen coin (%s) has names',
  async (networkId, coin) => {
    const find = jest.spyOn(IlumoService.prototype, 'findAddress');
    find.mockResolvedValue(nameInfo('bob.zun', bob));
    const search = jest.spyOn(IlumoService.prototype, 'searchNames');
    await open({ networkId });
    await fireEvent.press(screen.getByRole('radio', { name: coin }));
    await typeRecipient('bob');
    await pass(500);
    expect(search).toHaveBeenCalledWith('bob');
    await typeRecipient('bob.zun');
    await pass(500);
    expect(screen.getByText(/Resolved: bob.zun/)).toBeOnTheScreen();
  },
);

test('a failed name lookup can be retried', async () => {
  const find = jest.spyOn(IlumoService.prototype, 'findAddress');
  find.mockRejectedValueOnce(new Error('No connection'));
  find.mockResolvedValueOnce({ name: 'bob.zun', address: bob });
  await open();
  await typeRecipient('bob.zun');
  await pass(500);
  expect(screen.getByText('Failed to resolve')).toBeOnTheScreen();
  await fireEvent.press(screen.getByText('Try again'));
  await pass(500);
  expect(screen.getByText(/Resolved: bob.zun/)).toBeOnTheScreen();
});

describe('while a payment is being validated', () => {
  async function startChecks() {
    const checks = deferred<string[]>();
    const validate = jest.mocked(TransactionService.validateTransaction);
    validate.mockReturnValue(checks.promise);
    const opened = await open({ recipient: bob, amount: '2500000' });
    await press();
    return { ...opened, validate, approve: () => act(async () => checks.resolve([])) };
  }

  test('it cannot be changed or started twice', async () => {
    const { accounts, navigation, validate, approve } = await startChecks();
    await press();
    expect(screen.getByLabelText('Amount (ZUN)')).toBeDisabled();
    await act(() => useWalletStore.getState().setActiveAccount(accounts[1]!.id));
    await approve();
    expect(validate).toHaveBeenCalledTimes(1);
    expect(navigation.getCurrentRoute()!.params).toMatchObject({
      fromAccount: { id: accounts[0]!.id },
      recipient: bob,
      amount: '2.5',
    });
  });

  test('leaving the screen cancels it', async () => {
    const { navigation, approve } = await startChecks();
    await act(() => navigation.navigate('HomeMain'));
    await approve();
    expect(navigation.getCurrentRoute()!.name).toBe('HomeMain');
  });
});

async function openWatched() {
  const { accounts } = await open(); // these are watch accounts
  await act(async () =>
    useWalletStore.setState(({ wallet }) => ({ wallet: { ...wallet!, accounts } })),
  );
  await pass(10);
}

test('a watch account is offered the form only if the wallet signs for it on one of the networks', async () => {
  const nobody = { keyLocation: 'none', cannotSignReason: '' } as const;
  const unknown = { ...nobody, failure: new Error('No connection') };
  const lookup = deferred<signers.Signer[]>();
  const find = jest.spyOn(signers, 'findSigners').mockReturnValue(lookup.promise);
  await openWatched();
  const recipient = () => screen.queryByLabelText('Recipient Address or Name');
  expect(screen.queryByText(/This is a watch-only account/)).toBeNull();
  await act(async () => lookup.resolve([nobody, nobody]));
  expect(screen.getByText(/This is a watch-only account/)).toBeOnTheScreen();
  expect(recipient()).toBeNull();

  await screen.unmount();
  find.mockResolvedValue([nobody, unknown]);
  await openWatched();
  expect(screen.getByText(/could not be looked up/)).toBeOnTheScreen();
  find.mockResolvedValue([nobody, { keyLocation: 'phone', keyHolder: {} } as signers.Signer]);
  await fireEvent.press(screen.getByRole('button', { name: 'Try Again' }));
  await pass(10);
  expect(recipient()).toBeOnTheScreen();
  expect(screen.getByText(/^On Zun Network, this wallet cannot sign/)).toBeOnTheScreen();
});

test.each([
  ['ledger', true],
  ['phone', false],
  ['remote', false],
])(
  'a watch account whose signer’s key is on %s; shows the Ledger notice: %s',
  async (keyLocation, showsNotice) => {
    const signer = { keyLocation, keyHolder: {} } as signers.Signer;
    jest.spyOn(signers, 'findSigners').mockResolvedValue([signer, signer]);
    await openWatched();
    expect(screen.queryByText(/watch-only/)).toBeNull();
    expect(screen.queryByText(/Ledger signer detected/) !== null).toBe(showsNotice);
  },
);
