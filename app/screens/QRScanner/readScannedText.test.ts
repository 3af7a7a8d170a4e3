import { TEST_MNEMONIC } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { readScannedText } from './readScannedText';

const ADDRESS = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const TOKEN = '0x5FbDB2315678afecb367f032d93F642f64180aa3';
const KEY = 'ab'.repeat(32);
const payment = { target_address: ADDRESS, action: 'send-eth' };

it.each([
  { text: ` ${TEST_MNEMONIC.toUpperCase().replaceAll(' ', '\n')}\n`, data: { seed: TEST_MNEMONIC } },
  { text: KEY, data: { private_key: KEY } },
  { text: `0x${KEY}`, data: { private_key: KEY } },
  { text: ADDRESS, data: { target_address: ADDRESS } },
  { text: `ethereum:${ADDRESS}`, data: payment },
  { text: `ethereum:pay-${ADDRESS}@8453?value=1e18`, data: { ...payment, chain_id: '0x2105' } },
  { text: `ethereum:${TOKEN}/transfer?address=${ADDRESS}&uint256=1`, data: {} },
  { text: `ethereum:${TOKEN}@1/transfer?address=${ADDRESS}`, data: {} },
  { text: `ethereum:${ADDRESS}@0`, data: {} },
  { text: `ethereum:${ADDRESS}@9007199254740993`, data: {} },
  { text: ADDRESS.slice(0, -1), data: {} },
  { text: ADDRESS.replace('C5', 'c5'), data: {} },
  { text: 'abandon '.repeat(12), data: {} },
  { text: '', data: {} },
])('reads $text', ({ text, data }) => {
  expect(readScannedText(text)).toEqual(data);
});
