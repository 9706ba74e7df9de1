/** The platform's extractor of an image's main colours; loaded only when an NFT is chosen. */
export async function getImageColors(imageUrl: string): Promise<{ platform: string }> {
  const { getColors } = await import('react-native-image-colors');
  return getColors(imageUrl, { fallback: '#000000', cache: true, key: imageUrl });
}
