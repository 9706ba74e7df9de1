import { Directory, File, Paths } from 'expo-file-system';
import * as Sharing from 'expo-sharing';
import { Platform, Share } from 'react-native';

import type { Files } from '@/platform/types';

const mimeType = 'application/octet-stream';

export const files: Files = {
  async writeTemporary(folderName, fileName, text) {
    const folder = new Directory(Paths.cache, folderName);
    folder.create({ idempotent: true, intermediates: true });
    const file = new File(folder, fileName);
    await file.write(text);
    return file.uri;
  },

  async deleteTemporary(folderName, extension) {
    const folder = new Directory(Paths.cache, folderName);
    for (const entry of folder.exists ? folder.list() : []) {
      try {
        if (entry instanceof File && entry.uri.endsWith(extension)) entry.delete();
      } catch {
        // The system deletes it when it needs the space
      }
    }
  },

  read: (uri) => new File(uri).text(),

  async save(fileName, text) {
    const folder = await Directory.pickDirectoryAsync();
    const file = folder.createFile(freeName(folder, fileName), mimeType);
    await file.write(text);
  },

  canShare: () => Sharing.isAvailableAsync(),

  async share(uri, title) {
    if (Platform.OS === 'ios') {
      // Only the toolkit's own sheet tells that it was dismissed
      const { action } = await Share.share({ url: uri }, { subject: title });
      return action === Share.sharedAction;
    }
    // Ends in the same way whether another app took the file or the sheet was dismissed
    await Sharing.shareAsync(uri, { mimeType, dialogTitle: title });
    return undefined;
  },
};

/** Android would number a second file by itself, but behind its extension. */
function freeName(folder: Directory, fileName: string): string {
  // A name stands somewhere in an Android address, and in that of a file which iCloud has not fetched yet
  const taken = folder.list().map(({ uri, name }) => `${uri} ${name}`);
  for (let number = 1; ; number++) {
    const name = number === 1 ? fileName : fileName.replace(/(?=\.[^.]*$)|$/, `-${number}`);
    if (!taken.some((entry) => entry.includes(name))) return name;
  }
}
