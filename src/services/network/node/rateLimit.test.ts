import { RateLimit } from './rateLimit';

test('requests still run after the clock was set back', async () => {
  const rateLimit = new RateLimit();
  const refused = Object.assign(new Error('Too many'), { response: { status: 429 } });
  let requests = 0;
  const request = () =>
    rateLimit.run(async () => (requests++ === 0 ? Promise.reject(refused) : 'response'));
  await expect(request()).resolves.toBe('response');
  const now = Date.now();
  jest.spyOn(Date, 'now').mockReturnValue(now - 3_600_000);
  await expect(request()).resolves.toBe('response');
});
