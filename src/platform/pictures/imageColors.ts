import { openCacheFolder } from './cacheFolder';
import { downloadPicture } from './downloadPicture';

let count = 0;

/** The platform's extractor of an image's main colours; loaded only when an NFT is chosen. */
export async function getImageColors(imageUrl: string): Promise<{ platform: string }> {
  const { cache, getColors } = await import('react-native-image-colors');
  const read = (uri: string) => getColors(uri, { fallback: '#000000', cache: true, key: imageUrl });
  const known = cache.getItem(imageUrl);
  if (known) return known;
  if (!/^https?:/i.test(imageUrl)) return read(imageUrl);

  // The extractor's own download has no limit
  const { ok, status, bytes } = await downloadPicture(imageUrl);
  if (!ok) throw new Error(`The picture's server answered with status ${status}`);
  const folder = openCacheFolder('colors')!;
  const name = `picture-${count++}`;
  try {
    return await read(await folder.write(name, bytes));
  } finally {
    folder.remove(name);
  }
}
