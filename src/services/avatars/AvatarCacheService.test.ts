import { crashingStores } from '~/tests/support/crashingStores';
import * as cacheFolder from '@/platform/pictures/cacheFolder';
import { AvatarCacheService } from './AvatarCacheService';

const day = 86_400_000;
const url = 'https://pictures.test/ann.png?size=64';
const files = new Map<string, Uint8Array>();

function openFolder(root = 'file:///container-1/avatars') {
  const at = (name: string) => `${root}/${name}`;
  jest.spyOn(cacheFolder, 'openCacheFolder').mockReturnValue({
    locationOf: (name) => (files.has(name) ? at(name) : null),
    write: async (name, content) => {
      await Promise.resolve(); // the file exists only after a moment
      files.set(name, content);
      return at(name);
    },
    remove: (name) => void files.delete(name),
    clear: () => files.clear(),
  });
}

function mockResponse(status = 200) {
  return jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => new Response(status === 200 ? 'picture' : null, { status }));
}

beforeEach(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000, doNotFake: ['nextTick', 'queueMicrotask'] });
  files.clear();
  openFolder();
  crashingStores();
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockImplementation();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test.each([
  ['https://pictures.test/ann.png?size=64', 'png'],
  ['https://pictures.test/ann', 'jpg'],
  ['https://pictures.test/ann.png#../../x', 'jpg'],
  ['https://pictures.test/ann.', 'jpg'],
])('%s is cached with the extension %s', async (address, extension) => {
  mockResponse();
  await new AvatarCacheService().cacheAvatar(address);
  expect([...files.keys()]).toEqual([
    expect.stringMatching(new RegExp(`^[0-9a-f]{32}\\.${extension}$`)),
  ]);
});

test('aborts a download that is too large, and caches nothing of it', async () => {
  let sent = 0;
  const largeBody = new ReadableStream({
    pull(controller) {
      sent += 1_000_000;
      controller.enqueue(new Uint8Array(1_000_000));
      if (sent === 100_000_000) controller.close();
    },
  });
  const download = mockResponse().mockResolvedValue(new Response(largeBody));
  expect(await new AvatarCacheService().cacheAvatar(url)).toBeNull();
  expect(files.size).toBe(0);
  expect(sent).toBeLessThan(30_000_000);
  expect(download).toHaveBeenCalledTimes(1);
});

test('a file is cached for a day, even if the app restarts and its folder moves', async () => {
  const download = mockResponse();
  await new AvatarCacheService().cacheAvatar(url);
  openFolder('file:///container-2/avatars');
  const restarted = new AvatarCacheService();
  jest.advanceTimersByTime(day);

  expect(await restarted.getCachedAvatar(url)).toMatch('file:///container-2/avatars/');
  expect(await restarted.cacheAvatar(url)).toMatch('file:///container-2/avatars/');
  expect(download).toHaveBeenCalledTimes(1);

  jest.advanceTimersByTime(1);
  expect(await restarted.getCachedAvatar(url)).toBeNull();
  expect(files.size).toBe(0);
  expect(restarted.getCacheStats()).toEqual({ size: 0, entries: 0 });
});

test('failed downloads and files deleted by the system have no cache entry', async () => {
  mockResponse(404);
  const cache = new AvatarCacheService();
  expect(await cache.cacheAvatar(url)).toBeNull();
  mockResponse();
  await cache.cacheAvatar(url);
  files.clear();
  expect(await cache.getCachedAvatar(url)).toBeNull();
  expect(cache.getCacheStats().size).toBe(0);
});

test('clearCache also deletes files from an earlier run of the app', async () => {
  mockResponse();
  await new AvatarCacheService().cacheAvatar(url);
  await new AvatarCacheService().clearCache();
  expect(files.size).toBe(0);
});

test('a damaged index counts as empty', async () => {
  const { app } = crashingStores();
  app.set('avatar_cache_index', '{"a":');
  mockResponse();
  expect(await new AvatarCacheService().cacheAvatar(url)).toMatch('file:');
  expect(Object.values(JSON.parse(app.get('avatar_cache_index')!))).toMatchObject([
    { originalUrl: url },
  ]);
});
