import { Directory, File, Paths } from 'expo-file-system';

import { explainFullStorage } from '@/platform/storage/explainFullStorage';
import type { CacheFolder } from '@/platform/types';

/** Files that the system may delete whenever it needs the space. */
export function openCacheFolder(name: string): CacheFolder | null {
  const folder = new Directory(Paths.cache, name);
  const create = () => folder.create({ idempotent: true, intermediates: true });
  create();
  return {
    locationOf: (fileName) => {
      const file = new File(folder, fileName);
      return file.exists ? file.uri : null;
    },
    write: async (fileName, content) => {
      const file = new File(folder, fileName);
      await explainFullStorage(() => file.write(content));
      return file.uri;
    },
    remove: (fileName) => {
      const file = new File(folder, fileName);
      if (file.exists) file.delete();
    },
    clear: () => {
      if (folder.exists) folder.delete();
      create();
    },
  };
}
