/*
 * Checks when the chain's circuit breaker pauses a node: waves of ten concurrent requests fail,
 * then one more is sent that the node would answer. Refused connections must go on for some time
 * before they cause a pause, while a single wave of timeouts is enough.
 */
import { BrokenCircuitError } from '@nembra/controller-host';
import { stopClock } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { createRpcServiceChain } from './createRpcServiceChain';

const { advance } = stopClock();

const refuse = () => Promise.reject(new TypeError('Network request failed'));
const staySilent = () => new Promise<Response>(() => undefined);

it.each([
  { name: 'requests that are refused at once', fail: refuse, waves: 1, isPaused: false },
  { name: 'requests that are refused for three seconds', fail: refuse, waves: 6, isPaused: false },
  { name: 'requests that are refused for ten seconds', fail: refuse, waves: 20, isPaused: true },
  { name: 'requests that a node leaves without an answer', fail: staySilent, waves: 1, isPaused: true },
])('after $name, the node is left alone for a while: $isPaused', async ({ fail, waves, isPaused }) => {
  let fetchFunction: () => Promise<Response> = fail;
  const chain = createRpcServiceChain({
    primaryEndpointUrl: 'https://node.test',
    rpcFailoverMode: 'disabled',
    nodeUrlForm: 'https://{network}.provider.test/v3/{key}',
    // The chain keeps these options with its service, so the arrow function looks up
    // `fetchFunction` at each call and the node can recover later. Without retry delays, a wave is
    // exactly ten failures.
    getRpcServiceOptions: () => ({ fetchFunction: () => fetchFunction(), timeoutMs: 400, retryDelaysMs: [] }),
  });
  const ask = () => chain.request({ method: 'eth_chainId' });
  for (let wave = 0; wave < waves; wave += 1) {
    const requests = Promise.allSettled(Array.from({ length: 10 }, ask));
    // Outlasts the 400 ms limit, so silent requests settle too. Six waves take 3 seconds.
    await advance(500);
    await requests;
  }
  fetchFunction = async () => Response.json({ result: '0x1' });
  if (isPaused) await expect(ask()).rejects.toThrow(BrokenCircuitError);
  else expect(await ask()).toBe('0x1');
});
