/*
 * Runs the function as a client and its nodes would, with blinding, answers from some nodes and
 * combination, and compares the result with another library's implementation of the suite.
 */
import { randomBytes } from 'node:crypto';
import { OPRFServer, Oprf } from '@cloudflare/voprf-ts';
import { hexToBytes } from '@noble/hashes/utils';
import { expect, it } from 'vitest';
import { blind, createKey, evaluate, evaluateAlone, finalize, shareKey } from './oprf';

const input = new TextEncoder().encode('correct horse');

// With key k and slope s, nodes 1 and 2 get the weights 2 and -1: 2(k + s) - (k + 2s) = k.
it.each([[[1, 2]], [[3, 1]], [[2, 3]], [[1, 2, 3]]])(
  'computes the standard’s value from the answers of the nodes %j',
  async (answering) => {
    const key = createKey(randomBytes);
    const shares = shareKey(key, 3);
    const hidden = blind(input, randomBytes);
    // The filter keeps the order of the shares, so [3, 1] is combined as 1, 3.
    const evaluations = shares
      .filter(({ node }) => answering.includes(node))
      .map(({ node, share }) => ({ node, evaluated: evaluate(share, hidden.blinded) }));
    const value = finalize(input, hidden.blind, evaluations);
    const standard = await new OPRFServer(Oprf.Suite.P256_SHA256, hexToBytes(key)).evaluate(input);
    expect(value).toEqual(Uint8Array.from(standard));
    expect(evaluateAlone(input, key)).toEqual(value);
  },
);

it('hides the input from a single node, and refuses invalid points', () => {
  const hidden = blind(input, randomBytes);
  expect(blind(input, randomBytes).blinded).not.toBe(hidden.blinded);
  const [first] = shareKey(createKey(randomBytes), 3);
  const evaluations = [{ node: 1, evaluated: evaluate(first!.share, hidden.blinded) }];
  expect(() => finalize(input, hidden.blind, evaluations)).toThrow('Two nodes');
  // An x of 32 bytes ff exceeds the field's prime, so no point has it.
  expect(() => evaluate(first!.share, `02${'ff'.repeat(32)}`)).toThrow();
});
