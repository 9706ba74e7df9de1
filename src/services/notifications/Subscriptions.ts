import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { getSupabaseClient } from '@/services/backend/client';
import type { AccountRecord } from '@/services/model/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { disabledAccounts, backendRows } from './subscriptionState';
import { DeviceRows } from './DeviceRows';
import type { NotificationPreferences } from './preferences';

type Account = string | { address: string };

export const getWalletAccounts = async (): Promise<AccountRecord[]> =>
  (await MultiAccountWalletService.getCurrentWallet())?.accounts ?? [];

function validateAddress(operation: string, account: Account): string | undefined {
  const address = typeof account === 'string' ? account : account?.address;
  if (typeof address !== 'string' || address.length !== 58) {
    console.error(`[NotificationService] ${operation}: Invalid address parameter:`, address);
    return undefined;
  }
  if (address !== account) console.warn(`[NotificationService] ${operation}: A record was passed`);
  return address;
}

/** The accounts for which this device gets notifications. Requests run one at a time, in the order of the calls. */
export class Subscriptions {
  protected deviceId: string | null = null;
  /** Set when a deletion has failed. The device may still get notifications for deleted accounts. */
  protected hasPendingDeletions = false;
  private readonly runExclusive = taskQueue();

  /** Null until the service has started, and in a build without a back end. */
  getDeviceId(): string | null {
    return this.deviceId;
  }

  async subscribeAccount(
    account: Account,
    preferences: Partial<NotificationPreferences> = {},
  ): Promise<boolean> {
    const address = validateAddress('subscribeAccount', account);
    if (!address) return false;
    return this.attempt('Failed to subscribe account:', async (rows) => {
      await rows.subscribe([[address, preferences]], 'replace');
      await disabledAccounts.keep((other) => other !== address);
    });
  }

  /** Skips accounts that the user has switched off. Existing subscriptions keep their preferences. */
  async subscribeAllAccounts(accounts: Pick<AccountRecord, 'address' | 'type'>[]): Promise<void> {
    await this.attempt('Failed to subscribe account:', async (rows) => {
      const disabled = await disabledAccounts.read();
      const enabled = accounts.filter(({ address }) => !disabled.includes(address));
      await rows.subscribe(
        enabled.map(({ address, type }) => [address, { messages: type !== 'watch' }]),
        'keep',
      );
    });
  }

  async unsubscribeAccount(account: Account): Promise<boolean> {
    const address = validateAddress('unsubscribeAccount', account);
    if (!address) return false;
    return this.attempt('Failed to unsubscribe account:', (rows) => rows.unsubscribe(address));
  }

  /** Unsubscribes an account and remembers that, so that `subscribeAllAccounts` skips it. */
  disableAccount(address: string): Promise<boolean> {
    return this.attempt('Failed to unsubscribe account:', async (rows) => {
      await disabledAccounts.add(address); // first, so that the next start deletes the row if the app is killed here
      try {
        await rows.unsubscribe(address);
      } catch (error) {
        await disabledAccounts.keep((other) => other !== address);
        throw error;
      }
    });
  }

  /** Also false when the account has no subscription. */
  async updatePreferences(
    account: Account,
    changes: Partial<NotificationPreferences>,
  ): Promise<boolean> {
    const address = validateAddress('updatePreferences', account);
    if (!address) return false;
    return this.attempt('Failed to update preferences:', (rows) => rows.update(address, changes));
  }

  /** Null when the account has no subscription. Rejects when the request fails. */
  async getPreferences(account: Account): Promise<NotificationPreferences | null> {
    const address = validateAddress('getPreferences', account);
    if (!address) return null;
    return this.runExclusive(async () => (await this.rows())?.preferences(address) ?? null);
  }

  /** Deletes the subscriptions of accounts that are deleted or switched off, and all rows when no account is left. */
  protected async deleteStaleSubscriptions(): Promise<void> {
    try {
      await this.runExclusive(async () => {
        const current = new Set((await getWalletAccounts()).map(({ address }) => address));
        await disabledAccounts.keep((address) => current.has(address));
        const rows = (await backendRows.mayExist()) && (await this.rows());
        if (!rows) return;
        if (current.size === 0) return rows.deleteAll();
        const disabled = await disabledAccounts.read();
        for (const address of await rows.addresses())
          if (!current.has(address) || disabled.includes(address)) await rows.unsubscribe(address);
      });
      this.hasPendingDeletions = false;
    } catch (error) {
      console.warn('Failed to delete old subscriptions:', error);
      this.hasPendingDeletions = true;
    }
  }

  /** Returns whether the requests succeeded. Never rejects. */
  protected attempt(failure: string, work: (rows: DeviceRows) => Promise<void>): Promise<boolean> {
    return this.runExclusive(async () => {
      const rows = await this.rows();
      if (rows) await work(rows);
      return rows !== undefined;
    }).catch((error) => {
      console.error(failure, error);
      return false;
    });
  }

  private async rows(): Promise<DeviceRows | undefined> {
    if (!this.deviceId) return undefined;
    const client = await getSupabaseClient();
    return client ? new DeviceRows(client, this.deviceId) : undefined;
  }
}
