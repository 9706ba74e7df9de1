import type { Biometrics } from '@/platform/types';

declare global {
  /**
   * A browser has no fingerprint reader. A browser test plays one by setting this function: it is
   * called with the prompt's text and answers whether the finger was recognised. While it is set,
   * the wallet sees a reader with an enrolled finger.
   */
  var ZUN_FINGERPRINT: ((promptMessage: string) => boolean | Promise<boolean>) | undefined;
}

export const biometrics: Biometrics = {
  async getCapability() {
    const present = globalThis.ZUN_FINGERPRINT !== undefined;
    return { available: present, enrolled: present };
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
