import type { SupabaseClient } from '@supabase/supabase-js';
import { backend } from '@/platform/environment';
import { fetchBytes } from '@/platform/http/fetchBytes';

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

/** The library's own time limit ends with the headers: it would wait for the rest of a response forever. */
const fetchWhole: typeof fetch = async (url, { method, headers, body } = {}) => {
  const { bytes, ...response } = await fetchBytes({
    url: String(url),
    method,
    headers: Object.fromEntries(new Headers(headers)),
    body: body as string | undefined,
    timeout: TIME_LIMIT,
    hasFallback: true, // the chain
  });
  return new Response(new TextDecoder().decode(bytes) || null, response);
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
    db: { schema: SCHEMA, retry: false }, // by default it retries a failed read for seven seconds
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
