import type { Biometrics } from '@/platform/types';

declare global {
  /**
   * Simulates a fingerprint reader with an enrolled finger, for browser tests. The function gets the prompt's text and
   * returns whether the finger is recognised.
   */
  var ZUN_FINGERPRINT: ((promptMessage: string) => boolean | Promise<boolean>) | undefined;
}

export const biometrics: Biometrics = {
  async getCapability() {
    const hasReader = globalThis.ZUN_FINGERPRINT !== undefined;
    return { available: hasReader, enrolled: hasReader };
  },

  async authenticate({ promptMessage }) {
    if (!globalThis.ZUN_FINGERPRINT) return { success: false, error: 'not_available' };
    return (await globalThis.ZUN_FINGERPRINT(promptMessage))
      ? { success: true }
      : { success: false, error: 'user_cancel' };
  },

  getAuthType: async () => (globalThis.ZUN_FINGERPRINT ? 'fingerprint' : 'none'),

  registerCredential: async () => null,
};
