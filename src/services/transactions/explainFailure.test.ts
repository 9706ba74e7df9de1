import { RequestFailure } from '@/utils/errors/RequestFailure';
import { explainFailure } from './explainFailure';

const wrap = (cause: Error, ...layers: string[]) =>
  layers.reduce((error, layer) => new Error(`${layer}: ${error.message}`, { cause: error }), cause);
const httpError = (status: number) =>
  Object.assign(new Error(`Received status ${status}`), { response: { status } });

test.each([
  [new Error('Invalid PIN'), 'Invalid PIN'],
  [new RequestFailure('noConnection'), 'The network cannot be reached.'],
  [new RequestFailure('timeout'), 'The network cannot be reached.'],
  [new RequestFailure('truncated'), 'The network is not answering properly'],
  [httpError(503), 'The network is not answering properly'],
  [httpError(400), 'The network refused it and said: “Received status 400”.'],
  [httpError(429), 'The network is not answering properly'],
  [httpError(403), 'The network is not answering properly'],
  [new TypeError('undefined is not a function'), 'undefined is not a function'],
])('%s is explained without the context around it', (cause, text) => {
  expect(explainFailure(wrap(cause, 'Signing failed', 'Transaction failed'))).toMatch(
    new RegExp(`^${text}`),
  );
});

test('a message that differs from its cause is kept', () => {
  const error = new Error('It may have been sent. Try again.', { cause: new Error('timeout') });
  expect(explainFailure(error)).toBe(error.message);
});
