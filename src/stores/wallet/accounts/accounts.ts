/*
 * Builds the store actions that initialize the wallet and add, delete and select accounts. A
 * change goes to `MultiAccountWalletService` first; after that the wallet is read again and merged
 * into the store, so the store follows what the service holds. A read that fails after a
 * successful change doesn't fail the action: the store then changes only the part it knows about.
 * Adding and deleting run through `whileLoading`, which wraps `withLastError` and also maintains
 * the `isLoading` flag.
 */
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { withoutAccount } from '@/services/accounts/record/walletAccounts';
import type { AccountRecord } from '@/services/model/types';
import { subscribe, unsubscribe } from './accountNotifications';
import { changeAccountState, newAccountState } from '@/stores/wallet/accountState';
import { readAssetListSettings } from '@/stores/wallet/assetList/assetList';
import { changeWallet, findAccount, readWallet } from '@/stores/wallet/walletState';
import { lastKnownBalances, withLastKnown } from '@/stores/wallet/balances/lastKnownBalances';
import { errorMessage } from '@/utils/errors/errorMessage';
import type { AccountActions, GetWallet, SetWallet } from '@/stores/wallet/types';

/** Initializes the store, and adds, deletes and selects accounts. */
export function accountActions(set: SetWallet, get: GetWallet): AccountActions {
  /** If the work fails, stores the message in `lastError` and rethrows the error. */
  async function withLastError<T>(fallbackMessage: string, work: () => Promise<T>): Promise<T> {
    try {
      // The `await` is needed: a promise returned without it would reject outside this `try`, and
      // `lastError` would stay unset.
      return await work();
    } catch (error) {
      set({ lastError: errorMessage(error, fallbackMessage) });
      throw error;
    }
  }

  // Clears the message of an earlier failure before the work starts, so a `lastError` seen
  // afterwards was set since then.
  async function whileLoading<T>(fallbackMessage: string, work: () => Promise<T>): Promise<T> {
    set({ isLoading: true, lastError: null });
    try {
      // Without the `await`, `finally` would run as soon as the promise exists and `isLoading`
      // would drop while the work is still going on.
      return await withLastError(fallbackMessage, work);
    } finally {
      set({ isLoading: false });
    }
  }

  function addAccountAction<Params>(
    add: (params: Params) => Promise<AccountRecord>,
    { failure, kind, messages = true }: { failure: string; kind: string; messages?: boolean },
  ) {
    return (params: Params) =>
      whileLoading(failure, async () => {
        // If this rejects, nothing below runs: no account state is created and no subscription is
        // made.
        const account = await add(params);
        // The account was added, even if the wallet can't be read now
        const changes = await readWallet(get).catch((error) => {
          console.error('Failed to read the wallet with its new account:', error);
          return {};
        });
        // After a failed read `changes` is empty, so the wallet in the store stays as it was, but
        // the account still gets its state. Spreading `false` for an account that has a state adds
        // nothing.
        set((state) => ({
          ...changes,
          // Importing the key of an existing account keeps its state, as nothing would load that again
          ...(!state.accountStates[account.id] &&
            changeAccountState(account.id, newAccountState)(state)),
        }));
        subscribe(account.address, messages ? {} : { messages }, kind);
        return account;
      });
  }

  return {
    // Doesn't reject when a step in the `try` fails: the failure is only reported in `lastError`.
    initialize: async () => {
      set({ isLoading: true, lastError: null });
      try {
        set(await readAssetListSettings());
        // Loaded before the `set` below, because the updater there is synchronous and can't wait
        // for balances.
        const lastKnown = await lastKnownBalances(get().viewMode);
        const { wallet } = await readWallet(get);
        if (wallet) {
          // Keeps what was loaded since the start, as nothing would load it again
          set(({ accountStates, networkId }) => {
            // The states are rebuilt from the accounts just read, so a state without an account is
            // dropped. With states for `a` and `x` and a wallet of `a` and `b`, the result has `a`
            // and `b`.
            const entries = wallet.accounts.map(({ id }) => [
              id,
              withLastKnown(accountStates[id], lastKnown(id, networkId)),
            ]);
            // Wallet, states and `isInitialized` change in one step, so a subscriber can't see the
            // wallet without its account states.
            return { wallet, accountStates: Object.fromEntries(entries), isInitialized: true };
          });
        }
      } catch (error) {
        set({ lastError: errorMessage(error, 'Failed to initialize wallet') });
      }
      // Also reached after a failure or without a wallet, so that waiting for `isInitialized` ends
      // in these cases too.
      set({ isInitialized: true, isLoading: false });
    },
    refresh: () => get().initialize(),

    createAccount: addAccountAction(
      (params) => MultiAccountWalletService.createStandardAccount(params),
      {
        failure: 'Failed to create account',
        kind: 'new',
      },
    ),
    importAccount: addAccountAction(
      (params) => MultiAccountWalletService.importStandardAccount(params),
      {
        failure: 'Failed to import account',
        kind: 'imported',
      },
    ),
    addWatchAccount: addAccountAction(
      (params) => MultiAccountWalletService.addWatchAccount(params),
      {
        failure: 'Failed to add watch account',
        kind: 'watch',
        messages: false,
      },
    ),
    detectRekeyedAccount: addAccountAction(
      (params) => MultiAccountWalletService.detectRekeyedAccount(params),
      { failure: 'Failed to detect rekeyed account', kind: 'rekeyed' },
    ),
    addRemoteSignerAccount: addAccountAction(
      (params) => MultiAccountWalletService.addRemoteSignerAccount(params),
      { failure: 'Failed to add remote signer account', kind: 'remote signer', messages: false },
    ),

    deleteAccount: (accountId) =>
      whileLoading('Failed to delete account', async () => {
        // Must be read before the deletion, as the account can't be looked up in the store once it
        // is gone.
        const address = findAccount(get(), accountId)?.address;
        await MultiAccountWalletService.deleteAccount(accountId);
        // The account was deleted, even if the wallet can't be read now
        const changes = await readWallet(get).catch((error) => {
          console.error('Failed to read the wallet without its account:', error);
          // The fallback takes the account out of the wallet that the store holds at this moment,
          // not the one from before the deletion.
          return changeWallet((wallet) => withoutAccount(wallet, accountId))(get());
        });
        // Destructuring leaves the deleted account's state out of the copy. `accountStates` comes
        // after `changes`, so it wins if both have it.
        set(({ accountStates: { [accountId]: _deleted, ...accountStates } }) => ({
          ...changes,
          accountStates,
        }));
        if (address) unsubscribe(address);
        // Neither call is awaited, so a slow cache doesn't delay the deletion. The account's state
        // has to be gone by now: the clearing actions skip unknown accounts and so don't create it
        // again.
        void get().clearSingleNetworkCache(accountId);
        void get().clearMultiNetworkCache(accountId);
      }),

    setActiveAccount: (accountId, onStored) =>
      withLastError('Failed to set active account', async () => {
        await MultiAccountWalletService.setActiveAccount(accountId);
        // Runs once the service has stored the choice but before the store shows it. If it
        // rejects, the store isn't updated and the error reaches the caller.
        await onStored?.();
        // It is the active one, even if the wallet can't be read now
        const change = changeWallet(() => ({ activeAccountId: accountId }));
        set(await readWallet(get).catch(() => change(get())));
      }),
  };
}
