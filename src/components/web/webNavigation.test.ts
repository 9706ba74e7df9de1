import { AllowedOrigins } from './webNavigation';

const page = 'https://zun.example/a';

test.each([
  ['another page of the same site', { url: 'https://zun.example/b' }, undefined, true],
  ['another site', { url: 'https://evil.example/' }, undefined, false],
  ['the same host with another port', { url: 'https://zun.example:8443/' }, undefined, false],
  ['a script URL', { url: 'javascript:alert(1)' }, undefined, false],
  ['a frame inside the page', { url: 'https://ads.example/', isTopFrame: false }, undefined, true],
  ['a page that the caller rejects', { url: 'https://zun.example/b' }, false, false],
  ['another site that the caller allows', { url: 'https://evil.example/' }, true, true],
])('%s', (_, request, callerDecision, allowed) => {
  const origins = new AllowedOrigins();
  origins.loadStarted(page);
  origins.loadEnded();
  expect(origins.allows(request, page, callerDecision)).toBe(allowed);
});

test('the first page may be redirected to another site until it has loaded', () => {
  const origins = new AllowedOrigins();
  const request = (url: string) => ({ url, isTopFrame: true, mainDocumentURL: url });
  origins.loadStarted(page);
  expect(origins.allows(request('zun://settings'), page)).toBe(false);
  expect(origins.allows(request('https://www.zun.example/a'), page)).toBe(true);
  expect(origins.allows({ url: 'https://evil.example/', isTopFrame: false }, page)).toBe(true);
  origins.loadEnded(); // of the page that redirects, before the next one starts
  expect(origins.allows(request('https://www.zun.example/b'), page)).toBe(true);
  expect(origins.allows(request('https://evil.example/'), page)).toBe(false);
});
