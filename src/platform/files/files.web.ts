import type { Files } from '@/platform/types';

const type = 'application/octet-stream';

/** A browser gives the app no folders, so temporary files are kept in memory. */
const temporary = new Map<string, File>();

export const files: Files = {
  async writeTemporary(folder, fileName, text) {
    const uri = `${folder}/${fileName}`;
    temporary.set(uri, new File([text], fileName, { type }));
    return uri;
  },

  async deleteTemporary(folder, extension) {
    for (const uri of [...temporary.keys()]) {
      if (uri.startsWith(`${folder}/`) && uri.endsWith(extension)) temporary.delete(uri);
    }
  },

  read: async (uri) => (temporary.get(uri) ?? (await fetch(uri))).text(),

  /** Starts a download. The browser renames the file if its name is taken. */
  async save(fileName, text) {
    const link = document.createElement('a');
    link.href = URL.createObjectURL(new Blob([text], { type }));
    link.download = fileName;
    link.click();
  },

  async canShare(uri) {
    const file = temporary.get(uri);
    return Boolean(file && navigator.canShare?.({ files: [file] }));
  },

  async share(uri, title) {
    try {
      await navigator.share({ title, files: [temporary.get(uri)!] });
      return true;
    } catch (error) {
      if ((error as Error).name === 'AbortError') return false;
      throw error;
    }
  },
};
