/*
 * Checks which failures `fetchAndRead` and `fetchJson` turn into a `ConnectionLostError` and which
 * they pass on unchanged. Most cases replace fetch with a stub that rejects or returns a prepared
 * response. One uses a local server, so that the platform's own fetch meets a body that breaks
 * off.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished } from 'vitest';
import { ConnectionLostError, fetchAndRead, fetchJson, HttpError } from './http';

const JSON_HEADERS = { 'content-type': 'application/json' };
const fail = (error: Error) => () => Promise.reject(error);
/**
 * Builds a new `Response` for each call, since a body can be read only once and the first test
 * sends two requests.
 */
const bodyOf =
  (text: string, headers = {}) =>
  async () =>
    new Response(text, { headers: { ...JSON_HEADERS, ...headers } });

it.each([
  { platform: 'a browser', fetchFunction: fail(new TypeError('Failed to fetch')) },
  { platform: 'a phone', fetchFunction: fail(new Error('fetch failed: Unable to resolve host "a.test"')) },
  { platform: 'a phone that was cut off within the body', fetchFunction: bodyOf('{"hash":"0x1') },
  { platform: 'a phone that was cut off before the body', fetchFunction: bodyOf('', { 'content-length': '14' }) },
])('a lost connection on $platform is a `ConnectionLostError`', async ({ fetchFunction }) => {
  // The path holds a word that the expected message lacks: only the host may appear in an error.
  const url = 'https://a.test/v3/secret';
  const outcome = { name: 'ConnectionLostError', message: 'Network request failed: a.test' };
  await expect(fetchJson(url, { fetchFunction })).rejects.toMatchObject(outcome);
  await expect(fetchAndRead(url, { fetchFunction }, (response) => response.text())).rejects.toMatchObject(outcome);
});

it('a body that ends too early is a lost connection, however it is read', async () => {
  const server = createServer((_, response) => {
    response.writeHead(200, { ...JSON_HEADERS, 'content-length': '100' });
    // Promises 100 bytes but closes after 8. Waiting for the write callback lets the response
    // begin, so the failure falls within the body.
    response.write('{"hash":', () => response.destroy());
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close());
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const readers = [
    (response: Response) => response.json(),
    (response: Response) => response.arrayBuffer(),
    async (response: Response) => {
      // Reads through the wrapped `getReader`, whose `read` must convert the error too.
      const reader = response.body?.getReader();
      while (!(await reader?.read())?.done);
    },
  ];
  for (const read of readers) await expect(fetchAndRead(url, {}, read)).rejects.toThrow(ConnectionLostError);
});

// `<html>` does not begin like JSON, so its parse error stays. The 403 is thrown before its broken
// body is read.
it.each([
  { what: 'a service that is switched off', fetchFunction: fail(new Error('Basic functionality is off')), type: Error },
  { what: 'a page in place of JSON', fetchFunction: bodyOf('<html>'), type: SyntaxError },
  { what: 'a refusal', fetchFunction: async () => new Response('{', { status: 403 }), type: HttpError },
])('$what is not a lost connection', async ({ fetchFunction, type }) => {
  const error = await fetchJson('https://a.test', { fetchFunction }).catch((failure: unknown) => failure);
  expect(error).toBeInstanceOf(type);
  // Needed for the first row, as a `ConnectionLostError` would also pass as an `Error`.
  expect(error).not.toBeInstanceOf(ConnectionLostError);
});

// The message begins like a lost connection, so only the caller's aborted signal keeps the error
// as it is.
it('a request that the caller has aborted keeps the platform’s error', async () => {
  const controller = new AbortController();
  const aborted = new Error('fetch failed: Fetch request has been canceled');
  const fetchFunction = () => {
    controller.abort();
    return Promise.reject(aborted);
  };
  await expect(fetchJson('https://a.test', { fetchFunction, signal: controller.signal })).rejects.toBe(aborted);
});
