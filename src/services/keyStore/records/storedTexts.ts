import { secureStorage, storage } from '@/platform/adapters';

/**
 * Earlier versions kept some texts in the other store. The first read moves them. A move that fails is
 * tried again by the next read: the text itself is known by then.
 */
export async function readSecureText(key: string): Promise<string | null> {
  const text = await secureStorage.getItem(key);
  if (text) return text;
  const older = await storage.getItem(key);
  if (older) {
    await move(key, async () => {
      await secureStorage.setItem(key, older);
      await storage.removeItem(key);
    });
  }
  return older;
}

export async function readPlainText(key: string): Promise<string | null> {
  const text = await storage.getItem(key);
  if (text) return text;
  const older = await secureStorage.getItem(key);
  if (older) {
    await move(key, async () => {
      await storage.setItem(key, older);
      await secureStorage.deleteItem(key);
    });
  }
  return older;
}

async function move(key: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.warn(`Failed to move ${key} to its present store:`, error);
  }
}
