import { secureStorage, storage } from '@/platform/adapters';

/**
 * Earlier versions kept some values in the other store. The first read moves them. If that fails, the value is returned
 * all the same, and the next read tries again.
 */
export async function readSecureText(key: string): Promise<string | null> {
  const text = await secureStorage.getItem(key);
  if (text) return text;
  const legacyText = await storage.getItem(key);
  if (legacyText) {
    await tryToMove(key, async () => {
      await secureStorage.setItem(key, legacyText);
      await storage.removeItem(key);
    });
  }
  return legacyText;
}

export async function readPlainText(key: string): Promise<string | null> {
  const text = await storage.getItem(key);
  if (text) return text;
  const legacyText = await secureStorage.getItem(key);
  if (legacyText) {
    await tryToMove(key, async () => {
      await storage.setItem(key, legacyText);
      await secureStorage.deleteItem(key);
    });
  }
  return legacyText;
}

async function tryToMove(key: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.warn(`Failed to move ${key} to its present store:`, error);
  }
}
