/*
 * Checks that only a message made up of `HTTP` and a number reaches the screen's own sentence, and
 * that others give the network text.
 */
import { failureText } from './failureText';

test.each([
  ['HTTP 503', 'Verification failed: HTTP 503'],
  ['TIME_LIMIT', 'Connection error. Check your network.'],
  ['fetch failed: Unable to resolve host "a"', 'Connection error. Check your network.'],
  ['Unexpected token < in JSON', 'Connection error. Check your network.'],
])('a check that ends with "%s" says "%s"', (message, said) => {
  expect(failureText(new Error(message), (msg) => `Verification failed: ${msg}`)).toBe(said);
});
