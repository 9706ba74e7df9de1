import { RequestFailure } from '@/utils/errors/RequestFailure';
import { explainFailure } from './explainFailure';

const wrap = (cause: Error, ...layers: string[]) =>
  layers.reduce((error, layer) => new Error(`${layer}: ${error.message}`, { cause: error }), cause);
const answer = (status: number) =>
  Object.assign(new Error(`Received status ${status}`), { response: { status } });

it.each([
  [new Error('Invalid PIN'), 'Invalid PIN'],
  [new RequestFailure('noConnection'), 'The network cannot be reached.'],
  [new RequestFailure('timeout'), 'The network cannot be reached.'],
  [new RequestFailure('truncated'), 'The network is not answering properly'],
  [answer(503), 'The network is not answering properly'],
  [answer(400), 'The network refused it and said: “Received status 400”.'],
  [answer(429), 'The network is not answering properly'],
  [new TypeError('undefined is not a function'), 'undefined is not a function'],
])('says what %s means, not who passed it on', (cause, text) => {
  expect(explainFailure(wrap(cause, 'Signing failed', 'Transaction failed'))).toMatch(
    new RegExp(`^${text}`),
  );
});

it('keeps a message that says more than its cause', () => {
  const error = new Error('It may have been sent. Try again.', { cause: new Error('timeout') });
  expect(explainFailure(error)).toBe(error.message);
});
