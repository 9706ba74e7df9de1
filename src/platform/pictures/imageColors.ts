import { openCacheFolder } from './cacheFolder';
import { downloadPicture } from './downloadPicture';

let count = 0;

/** The main colours of an image. The library is loaded only when the user chooses an NFT theme. */
export async function getImageColors(imageUrl: string): Promise<{ platform: string }> {
  const { cache, getColors } = await import('react-native-image-colors');
  const read = (uri: string) => getColors(uri, { fallback: '#000000', cache: true, key: imageUrl });
  const cached = cache.getItem(imageUrl);
  if (cached) return cached;
  if (!/^https?:/i.test(imageUrl)) return read(imageUrl);

  // The library would download a picture of any size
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
