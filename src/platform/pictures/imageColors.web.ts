/** In browsers the library returns neither the average nor the dominant colour, so both are computed here. */
export async function getImageColors(imageUrl: string): Promise<{ platform: string }> {
  const { getColors } = await import('react-native-image-colors');
  const [colors, counted] = await Promise.all([
    getColors(imageUrl, { fallback: '#000000', cache: true, key: imageUrl }),
    countColors(imageUrl),
  ]);
  return { ...colors, ...counted };
}

const SIDE = 32;

async function countColors(imageUrl: string): Promise<{ average: string; dominant: string }> {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  image.src = imageUrl;
  await image.decode();

  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = SIDE;
  const context = canvas.getContext('2d')!;
  context.drawImage(image, 0, 0, SIDE, SIDE);
  const { data } = context.getImageData(0, 0, SIDE, SIDE);

  const all = new ColorSum();
  const buckets = new Map<number, ColorSum>(); // by the upper three bits of each channel
  for (let i = 0; i < data.length; i += 4) {
    const [r, g, b, alpha] = data.subarray(i, i + 4) as unknown as [number, number, number, number];
    if (alpha < 128) continue;
    const bucket = ((r >> 5) << 6) | ((g >> 5) << 3) | (b >> 5);
    const sum = buckets.get(bucket) ?? new ColorSum();
    buckets.set(bucket, sum);
    for (const target of [all, sum]) target.add(r, g, b);
  }
  const dominant = [...buckets.values()].reduce(
    (a, b) => (b.count > a.count ? b : a),
    new ColorSum(),
  );
  return { average: all.mean(), dominant: dominant.mean() };
}

class ColorSum {
  count = 0;
  private sum = [0, 0, 0];

  add(...rgb: [number, number, number]): void {
    this.count += 1;
    this.sum = this.sum.map((value, i) => value + rgb[i]!);
  }

  mean(): string {
    const channels = this.sum.map((value) => Math.round(value / Math.max(1, this.count)));
    return '#' + channels.map((channel) => channel.toString(16).padStart(2, '0')).join('');
  }
}
