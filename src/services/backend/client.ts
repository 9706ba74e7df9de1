import type { SupabaseClient } from '@supabase/supabase-js';
import { backend } from '@/platform/environment';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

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

/** Reads the whole response, as the library's time limit ends with the headers. */
const fetchWhole: typeof fetch = async (url, init) => {
  const response = await fetch(url, init);
  const text = await withTimeLimit(response.text(), TIME_LIMIT);
  if (text === undefined) throw new Error('The back end has stopped in the middle of a response');
  const { status, statusText, headers } = response;
  return new Response(text || null, { status, statusText, headers });
};

/**
 * The Supabase client, or null in a build without a back end. Don't keep it: `setDeviceId` replaces it. Failed requests
 * resolve with an `error` instead of rejecting.
 */
export async function getSupabaseClient(): Promise<BackendClient | null> {
  if (!isSupabaseConfigured()) return null;
  const { createClient } = await import('@supabase/supabase-js');
  return (current ??= createClient(backend.supabaseUrl, backend.supabaseAnonKey, {
    auth: { persistSession: false, autoRefreshToken: false, detectSessionInUrl: false },
    // By default the library has no timeout, and retries a failed read for seven seconds
    db: { schema: SCHEMA, timeout: TIME_LIMIT, retry: false },
    realtime: { params: { eventsPerSecond: 10 } },
    global: { headers: { 'x-device-id': deviceId }, fetch: fetchWhole },
  }));
}

/** The back end gives a device access only to the rows with its id. */
export function setDeviceId(id: string): void {
  if (!isSupabaseConfigured()) return;
  deviceId = id;
  current = undefined;
  console.log('Supabase client configured with device ID');
}
