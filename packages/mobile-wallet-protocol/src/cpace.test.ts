/*
 * Checks the key exchange against fixed vectors. Two shares are made from the same input with
 * given scalars, and then each side derives the key from its own scalar and the other's share.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import { expect, it } from 'vitest';
import { createCpaceShare, deriveCpaceKey } from './cpace';

/**
 * Reverses the bytes, because `BigInt` reads the first hex digits as the highest: '0102' becomes
 * 0x0201, which is 513.
 */
const fromLittleEndian = (hex: string) => BigInt(`0x${bytesToHex(hexToBytes(hex).reverse())}`);

it("matches the draft's test vectors for CPACE-RISTR255-SHA512", () => {
  const sessionId = hexToBytes('7e4b4791d6a8ef019b936c79fb7f2c57');
  const input = {
    password: utf8ToBytes('Password'),
    context: utf8ToBytes('\nAinitiator\nBresponder'),
    sessionId,
  };
  // The explicit scalar replaces the random default, which makes the share reproducible.
  const a = createCpaceShare(
    input,
    fromLittleEndian('da3d23700a9e5699258aef94dc060dfda5ebb61f02a5ea77fad53f4ff0976d08'),
  );
  const b = createCpaceShare(
    input,
    fromLittleEndian('d2316b454718c35362d83d69df6320f38578ed5984651435e2949762d900b80d'),
  );
  expect(bytesToHex(a.share)).toBe('383a85dd236978f17f8c8545b50dabc52a39fcdab2cf8bc531ce040ff77ca82d');
  expect(bytesToHex(b.share)).toBe('a6206309c0e8e5f579295e35997ac4300ab3fecec3c17f7b604f3e698fa1383c');
  // Both derivations hash the sides in this same order. Only the scalar and the peer's share swap.
  const sides = {
    sessionId,
    initiator: { share: a.share, data: utf8ToBytes('ADa') },
    responder: { share: b.share, data: utf8ToBytes('ADb') },
  };
  const key =
    'e91ccb2c0f5e0d0993a33956e3be59754f3f2b07db57631f5394452ea2e7b4354674eb1f5686c078462bf83bec72e8743df440108e638f3526d9b90e85be096f';
  expect(bytesToHex(deriveCpaceKey({ ...sides, scalar: a.scalar, peerShare: b.share }))).toBe(key);
  expect(bytesToHex(deriveCpaceKey({ ...sides, scalar: b.scalar, peerShare: a.share }))).toBe(key);
});
