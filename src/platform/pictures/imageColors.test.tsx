import * as cacheFolder from './cacheFolder';
import { getImageColors } from './imageColors';
import { MAX_PICTURE_BYTES } from './maxPictureBytes';

const mockRead = jest.fn();
jest.mock('react-native-image-colors', () => ({
  getColors: (...args: unknown[]) => mockRead(...args),
  cache: { getItem: () => undefined },
}));

const files = new Map<string, Uint8Array>();
const CHUNK = 1_000_000;

beforeEach(() => {
  mockRead.mockReset();
  jest.spyOn(cacheFolder, 'openCacheFolder').mockReturnValue({
    locationOf: () => null,
    write: async (name, content) => {
      files.set(`file:///${name}`, content as Uint8Array);
      return `file:///${name}`;
    },
    remove: (name) => void files.delete(`file:///${name}`),
    clear: () => files.clear(),
  });
});
afterEach(() => jest.restoreAllMocks());

/** Mocks a server that sends this many chunks. Returns how many were read. */
function serve(chunks: number): { sent: number } {
  const served = { sent: 0 };
  const read = async () =>
    served.sent === chunks
      ? { done: true }
      : { done: false, value: new Uint8Array(CHUNK).fill(++served.sent) };
  const answer = {
    ok: true,
    status: 200,
    headers: new Headers(),
    body: { getReader: () => ({ read }) },
  };
  jest.spyOn(globalThis, 'fetch').mockResolvedValue(answer as unknown as Response);
  return served;
}

test('the colours are read from a temporary copy', async () => {
  serve(2);
  mockRead.mockImplementation(async (uri: string) => ({
    platform: 'ios',
    size: files.get(uri)?.length,
  }));
  expect(await getImageColors('https://nft.test/1')).toEqual({ platform: 'ios', size: 2 * CHUNK });
  expect(files.size).toBe(0);
});

test('the download of an endless picture is aborted, and nothing is decoded', async () => {
  const served = serve(1000);
  await expect(getImageColors('https://nft.test/endless')).rejects.toThrow('too long');
  expect(served.sent * CHUNK).toBeLessThanOrEqual(MAX_PICTURE_BYTES + CHUNK);
  expect(mockRead).not.toHaveBeenCalled();
});

test('a data URI is read without a download', async () => {
  const picture = 'data:image/png;base64,AAAA';
  mockRead.mockResolvedValue({ platform: 'ios' });
  await getImageColors(picture);
  expect(mockRead.mock.calls[0][0]).toBe(picture);
});
