import { NativeObject } from './NativeObject';

const CACHE = 'file:///cache/';
/** The folder that the person picks. */
const DOWNLOADS = 'file:///downloads/';

/** The native part of `expo-file-system`. */
export function createFileSystem(files: Map<string, string>) {
  class Entry extends NativeObject {
    constructor(readonly uri: string) {
      super();
    }
    validatePath() {}
  }

  class FileSystemFile extends Entry {
    get exists() {
      return files.has(this.uri);
    }
    async write(text: string) {
      files.set(this.uri, text);
    }
    async text() {
      const text = files.get(this.uri);
      if (text === undefined) throw new Error(`There is no file ${this.uri}`);
      return text;
    }
    delete() {
      files.delete(this.uri);
    }
  }

  class FileSystemDirectory extends Entry {
    exists = true;
    create() {}
    listAsRecords() {
      const uris = [...files.keys()].filter((uri) => uri.startsWith(this.uri));
      return uris.map((uri) => ({ uri, isDirectory: false }));
    }
    createFile(name: string) {
      const uri = `${this.uri}${name}`;
      files.set(uri, '');
      return { uri };
    }
  }

  return {
    FileSystemFile,
    FileSystemDirectory,
    cacheDirectory: CACHE,
    availableDiskSpace: 80_000_000,
    pickDirectoryAsync: async () => ({ uri: DOWNLOADS }),
  };
}

/** The native part of `expo-document-picker`: the person picks the newest file. */
export function pickFile(files: Map<string, string>) {
  const uri = [...files.keys()].findLast((file) => file.startsWith(DOWNLOADS));
  return uri
    ? { canceled: false, assets: [{ uri, name: uri.slice(DOWNLOADS.length) }] }
    : { canceled: true, assets: null };
}
