import { parseWalletConnectV1Uri } from './uri';

const bridgeOf = (bridge: string) =>
  parseWalletConnectV1Uri(
    `wc:topic@1?bridge=${encodeURIComponent(encodeURIComponent(bridge))}&key=${'ab'.repeat(32)}`,
  )?.bridge;

test.each([
  'https://a.bridge-2.example.org',
  'wss://bridge.example.org/v1/?env=browser&name=a%20b',
  'http://10.0.2.2:4600/wc/bridge',
])('the bridge %s is accepted', (bridge) => expect(bridgeOf(bridge)).toBe(bridge));

test.each([
  'https://bridge.example.org:65536',
  'https://bridge.example.org:0',
  'https://bridge.example.org:port',
  'https://[bridge',
  'https:///path',
  'https://bridge..example.org',
  `https://${'a'.repeat(64)}.org`,
  'https://bridge.example.org/a|b',
  'https://bridge.example.org/%zz',
  'https://bridge.example.org/#a#b',
])("the bridge %s, which Android's WebSocket would crash on, is refused", (bridge) =>
  expect(bridgeOf(bridge)).toBeUndefined(),
);
