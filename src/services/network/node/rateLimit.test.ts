import { RateLimit } from './rateLimit';

test('a clock that is set back keeps no question waiting', async () => {
  const pace = new RateLimit();
  const refused = Object.assign(new Error('Too many'), { response: { status: 429 } });
  let answers = 0;
  const ask = () => pace.run(async () => (answers++ === 0 ? Promise.reject(refused) : 'answer'));
  await expect(ask()).resolves.toBe('answer');
  const now = Date.now();
  jest.spyOn(Date, 'now').mockReturnValue(now - 3_600_000);
  await expect(ask()).resolves.toBe('answer');
});
