import type { BackendClient } from '@/services/backend/client';
import { backendRows } from './subscriptionState';
import {
  DEFAULT_NOTIFICATION_PREFERENCES,
  fromColumns,
  type NotificationPreferences,
  toColumns,
} from './preferences';

type Changes = Partial<NotificationPreferences>;

const now = () => new Date().toISOString();

async function getData<T>(request: PromiseLike<{ data: T; error: { message: string } | null }>) {
  const { data, error } = await request;
  if (error) throw new Error(error.message, { cause: error });
  return data;
}

/** The back end's rows for one device: its push tokens and account subscriptions. Failed requests reject. */
export class DeviceRows {
  private readonly client: BackendClient;
  private readonly device: { device_id: string };

  constructor(client: BackendClient, deviceId: string) {
    this.client = client;
    this.device = { device_id: deviceId };
  }

  async saveToken(token: string): Promise<void> {
    await backendRows.set(this.device.device_id);
    const row = {
      ...this.device,
      push_token: token,
      platform: 'android', // also on iPhones: the push service recognises the platform by the token
      last_active_at: now(),
      is_valid: true,
    };
    await getData(this.tokens.upsert(row, { onConflict: 'device_id,push_token' }));
  }

  async touchToken(token: string): Promise<void> {
    await getData(
      this.tokens.update({ last_active_at: now() }).match({ ...this.device, push_token: token }),
    );
  }

  /** Preferences that are not given get their defaults. */
  async subscribe(
    accounts: [address: string, Changes][],
    existing: 'replace' | 'keep',
  ): Promise<void> {
    if (accounts.length === 0) return;
    await backendRows.set(this.device.device_id);
    const rows = accounts.map(([address, changes]) => ({
      ...this.keyOf(address),
      ...toColumns(DEFAULT_NOTIFICATION_PREFERENCES),
      ...toColumns(changes),
      updated_at: now(),
    }));
    await getData(
      this.subscriptions.upsert(rows, {
        onConflict: 'device_id,account_address',
        ignoreDuplicates: existing === 'keep',
      }),
    );
  }

  async update(address: string, changes: Changes): Promise<void> {
    const updated = await getData(
      this.subscriptions
        .update({ ...toColumns(changes), updated_at: now() })
        .match(this.keyOf(address))
        .select('account_address'),
    );
    if (!updated?.length) throw new Error('The account is not subscribed');
  }

  async preferences(address: string): Promise<NotificationPreferences | null> {
    const row = await getData(
      this.subscriptions.select('*').match(this.keyOf(address)).maybeSingle(),
    );
    return row && fromColumns(row);
  }

  async addresses(): Promise<string[]> {
    const rows = await getData(this.subscriptions.select('account_address').match(this.device));
    return (rows ?? []).map((row) => row.account_address);
  }

  async unsubscribe(address: string): Promise<void> {
    await getData(this.subscriptions.delete().match(this.keyOf(address)));
  }

  async deleteAll(): Promise<void> {
    await getData(this.subscriptions.delete().match(this.device));
    await getData(this.tokens.delete().match(this.device));
    await backendRows.clear();
  }

  private keyOf(address: string) {
    return { ...this.device, account_address: address };
  }

  private get tokens() {
    return this.client.from('push_tokens');
  }

  private get subscriptions() {
    return this.client.from('account_subscriptions');
  }
}
