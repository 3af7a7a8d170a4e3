/*
 * Runs `buildScript` against a local HTTP server that plays the bundler with hand-written
 * multipart answers. Each test starts its own server, which closes when that test finishes.
 */
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished } from 'vitest';
import { buildScript } from './buildScript';

async function startBundler(answer: (response: ServerResponse) => void): Promise<URL> {
  // Port 0 lets the system pick a free one.
  const server = createServer((_, response) => answer(response)).listen(0, '127.0.0.1');
  onTestFinished(() => void server.close());
  await new Promise((resolve) => server.once('listening', resolve));
  return new URL(`http://127.0.0.1:${(server.address() as AddressInfo).port}`);
}

it('reports how far the bundler is, also where a message comes in two pieces', async () => {
  const url = await startBundler((response) => {
    // The first piece breaks off inside `"percent"`, so 55 is readable only once both are joined.
    // By then 11 is still in the kept text but isn't reported twice. The script's own
    // `{"percent":3}` lacks a total and doesn't count.
    response.write('--b\r\n\r\n{"done":1,"total":9,"percent":11}\r\n--b\r\n\r\n{"done":5,"total":9,"per');
    setTimeout(() => response.end('cent":55}\r\n--b\r\nX-Http-Status: 200\r\n\r\nrun({"percent":3})\r\n--b--'), 50);
  });
  const seen: number[] = [];
  await expect(buildScript(url, { onProgress: (percent) => seen.push(percent) })).resolves.toBeUndefined();
  expect(seen).toEqual([11, 55]);
});

it('gives the message of a script that cannot be built', async () => {
  const url = await startBundler((response) =>
    response.end('--b\r\nX-Http-Status: 500\r\n\r\n{"type":"TransformError","message":"App.tsx: \\"}\\" expected"}'),
  );
  await expect(buildScript(url, { onProgress: () => {} })).resolves.toBe('App.tsx: "}" expected');
});
