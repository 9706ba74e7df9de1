import type { SupabaseClient } from '@supabase/supabase-js';
import { backend } from '@/platform/environment';

export const SCHEMA = 'zunwallet';
const TIME_LIMIT = 10_000;

export type BackendClient = SupabaseClient<any, typeof SCHEMA>;

let current: BackendClient | undefined;
let deviceId = '';
let hasWarned = false;

export function isSupabaseConfigured(): boolean {
  const isConfigured = Boolean(backend.supabaseUrl && backend.supabaseAnonKey);
  if (!isConfigured && !hasWarned) {
    hasWarned = true;
    console.warn(
      'Supabase credentials not configured. Real-time and push notifications will be disabled.\n' +
        'Set EXPO_PUBLIC_SUPABASE_URL and EXPO_PUBLIC_SUPABASE_ANON_KEY.',
    );
  }
  return isConfigured;
}

/**
 * The client of the hosted back end, or null in a build without one. Ask at every use: `setDeviceId`
 * replaces it. A request that fails answers with an `error` and does not throw.
 */
export async function getSupabaseClient(): Promise<BackendClient | null> {
  if (!isSupabaseConfigured()) return null;
  const { createClient } = await import('@supabase/supabase-js');
  return (current ??= createClient(backend.supabaseUrl, backend.supabaseAnonKey, {
    auth: { persistSession: false, autoRefreshToken: false, detectSessionInUrl: false },
    // Left alone, the library waits for ever and repeats a dropped read for seven seconds
    db: { schema: SCHEMA, timeout: TIME_LIMIT, retry: false },
    realtime: { params: { eventsPerSecond: 10 } },
    global: { headers: { 'x-device-id': deviceId } },
  }));
}

/** The back end shows a device its own rows only, and knows it by this id. */
export function setDeviceId(id: string): void {
  if (!isSupabaseConfigured()) return;
  deviceId = id;
  current = undefined;
  console.log('Supabase client configured with device ID');
}
