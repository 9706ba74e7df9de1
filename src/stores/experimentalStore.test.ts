import { crashingStores } from '~/tests/support/crashingStores';
import { loadExperimentalFlags, useExperimentalStore } from './experimentalStore';

const key = 'experimental-features';
const flags = () => {
  const { swapEnabled, messagingEnabled } = useExperimentalStore.getState();
  return { swapEnabled, messagingEnabled };
};

beforeEach(() => {
  useExperimentalStore.setState(useExperimentalStore.getInitialState(), true);
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

test.each([
  [undefined, { swapEnabled: false, messagingEnabled: false }],
  ['{"state":{"swapEnabled":true},"version":0}', { swapEnabled: true, messagingEnabled: false }],
  ['{"state":{"swapEnabled":"yes"},"version":0}', { swapEnabled: false, messagingEnabled: false }],
  ['{"state":{"swapEnabled":true},"version":7}', { swapEnabled: false, messagingEnabled: false }],
  ['{"state"', { swapEnabled: false, messagingEnabled: false }],
])('with %s stored the app starts with %j', async (stored, expected) => {
  const { app } = crashingStores();
  if (stored) app.set(key, stored);
  await loadExperimentalFlags();
  expect(flags()).toEqual(expected);
  expect(app.get(key)).toBe(stored);
});

test('a change stores all flags', async () => {
  const { app } = crashingStores();
  useExperimentalStore.getState().setSwapEnabled(true);
  await Promise.resolve();
  expect(JSON.parse(app.get(key)!)).toEqual({
    state: { swapEnabled: true, messagingEnabled: false },
    version: 0,
  });
});
