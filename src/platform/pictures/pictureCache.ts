/** Deletes every downloaded picture from the phone. */
export async function clearPictureCache(): Promise<void> {
  const { Image } = await import('expo-image');
  await Image.clearDiskCache();
}
