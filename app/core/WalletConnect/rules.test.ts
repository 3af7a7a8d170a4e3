/*
 * Checks the rules for pairing links, address parameters and Tron requests as plain functions,
 * without a running wallet. The pairing cases pass through `parseWalletConnectUri` and then
 * `isPairable`, so they cover both steps together.
 */
import { expect, it } from 'vitest';
import {
  extractTronRawDataHex,
  mapSignMessageRequest,
  mapSignTransactionRequest,
  mapSignTransactionResponse,
} from './adapters/tron';
import { getAllUrlParams, isPairable, parseWalletConnectUri } from './parseWalletConnectUri';

/**
 * Two hex digits repeated 32 times give the 64 that `isPairable` demands of `symKey`. The same
 * text serves as the topic.
 */
const TOPIC = 'ab'.repeat(32);

it.each([
  { text: `wc:${TOPIC}@2?relay-protocol=irn&symKey=${TOPIC}`, can: true },
  { text: `wc://${TOPIC}@2?relay-protocol=irn&symKey=${TOPIC}`, can: true },
  { text: `wc:${TOPIC}@1?bridge=x&key=${TOPIC}`, can: false },
  { text: `wc:${TOPIC}?symKey=${TOPIC}`, can: false },
  { text: `wc:${TOPIC}@2`, can: false },
  // This topic would be the subject of a connected site or of the wallet itself.
  { text: `wc:https://harbor.example@2?symKey=${TOPIC}`, can: false },
  { text: `wc:nembra@2?symKey=${TOPIC}`, can: false },
  { text: '', can: false },
])('pairs by "$text": $can', ({ text, can }) => {
  expect(isPairable(parseWalletConnectUri(text))).toBe(can);
});

it('reads the parameters of an address without decoding them', () => {
  // `a=1=2` is split at both equals signs and gives `1`, which the later `a=3` replaces. `b` has
  // no equals sign, so its value is undefined.
  expect(getAllUrlParams('wc:a@2?a=1=2&b&c=%20&a=3')).toEqual({ a: '3', b: undefined, c: '%20' });
  expect(getAllUrlParams('wc:a@2')).toEqual({});
});

it('passes on a wrapped Tron transaction, and returns it signed', () => {
  const inner = { raw_data_hex: '0a02', raw_data: { contract: [{ type: 'TransferContract' }] }, visible: true };
  const params = { address: 'T1', transaction: { transaction: inner } };
  expect(mapSignTransactionRequest({ params })).toEqual({
    method: 'signTransaction',
    params: { address: 'T1', transaction: { rawDataHex: '0a02', type: 'TransferContract' } },
  });
  expect(mapSignTransactionResponse({ params, result: { signature: 'f0' } })).toEqual({ ...inner, signature: ['f0'] });
  // The `ó` takes two bytes in UTF-8, so the Base64 text stands for five bytes, not four.
  expect(mapSignMessageRequest({ params: { address: 'T1', message: 'Ahój' } }).params).toMatchObject({
    message: 'QWjDs2o=',
  });

  // A transaction that contains itself must give no result, instead of an endless search.
  const endless: { transaction?: unknown } = {};
  endless.transaction = endless;
  expect(extractTronRawDataHex(endless)).toBeUndefined();
});
