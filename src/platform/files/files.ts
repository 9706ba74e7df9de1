import { Directory, File, Paths } from 'expo-file-system';
import * as Sharing from 'expo-sharing';
import { Platform, Share } from 'react-native';

import { ignoreFirstTouches } from '@/platform/input/ignoreFirstTouches';
import { explainFullStorage } from '@/platform/storage/explainFullStorage';
import type { Files } from '@/platform/types';

const mimeType = 'application/octet-stream';

export const files: Files = {
  writeTemporary: (folderName, fileName, text) =>
    explainFullStorage(async () => {
      const folder = new Directory(Paths.cache, folderName);
      folder.create({ idempotent: true, intermediates: true });
      const file = new File(folder, fileName);
      await file.write(text);
      return file.uri;
    }),

  async deleteTemporary(folderName, extension) {
    const folder = new Directory(Paths.cache, folderName);
    for (const entry of folder.exists ? folder.list() : []) {
      try {
        if (entry instanceof File && entry.uri.endsWith(extension)) entry.delete();
      } catch {
        // Ignored: the system deletes files in the cache folder when it needs the space
      }
    }
  },

  read: (uri) => new File(uri).text(),

  async save(fileName, text) {
    const folder = await Directory.pickDirectoryAsync();
    await explainFullStorage(async () => {
      const file = folder.createFile(findFreeName(folder, fileName), mimeType);
      try {
        await file.write(text);
      } catch (error) {
        deleteIncomplete(file);
        throw error;
      }
    }, 'The storage of this folder'); // perhaps a memory card, or in a cloud
  },

  canShare: () => Sharing.isAvailableAsync(),

  async share(uri, title) {
    ignoreFirstTouches(); // a double tap would open two sheets
    if (Platform.OS === 'ios') {
      // Unlike expo-sharing, React Native's `Share` reports whether the sheet was dismissed
      const { action } = await Share.share({ url: uri }, { subject: title });
      return action === Share.sharedAction;
    }
    // Android doesn't tell whether the file was shared or the sheet dismissed
    await Sharing.shareAsync(uri, { mimeType, dialogTitle: title });
    return undefined;
  },
};

/** It would pass for a complete one. */
function deleteIncomplete(file: File): void {
  try {
    file.delete();
  } catch (error) {
    console.warn('An incomplete file stays in the folder:', error);
  }
}

/** Android would also avoid a duplicate name, but by a number after the extension. */
function findFreeName(folder: Directory, fileName: string): string {
  // The URI is compared as well: for some files on Android and in iCloud it contains the file's name and `name` doesn't
  const taken = folder.list().map(({ uri, name }) => `${uri} ${name}`);
  for (let number = 1; ; number++) {
    const name = number === 1 ? fileName : fileName.replace(/(?=\.[^.]*$)|$/, `-${number}`);
    if (!taken.some((entry) => entry.includes(name))) return name;
  }
}
