import { TEST_MNEMONIC } from '@nembra/test-kit';
import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { readScannedText } from './readScannedText';

const ADDRESS = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const TOKEN = '0x5FbDB2315678afecb367f032d93F642f64180aa3';
const KEY = 'ab'.repeat(32);
const { bitcoin: BITCOIN, solana: SOLANA, stellar: STELLAR } = testWallets.blocked;
const payment = { target_address: ADDRESS, action: 'send-eth' };

it.each([
  { text: ` ${TEST_MNEMONIC.toUpperCase().replaceAll(' ', '\n')}\n`, data: { seed: TEST_MNEMONIC } },
  {
    text: TEST_MNEMONIC.split(' ')
      .map((word, index) => `${index + 1}. ${word}`)
      .join('\n'),
    data: { seed: TEST_MNEMONIC },
  },
  { text: KEY, data: { private_key: KEY } },
  { text: `0x${KEY}`, data: { private_key: KEY } },
  { text: ADDRESS, data: { target_address: ADDRESS } },
  { text: `ethereum:${ADDRESS}`, data: payment },
  { text: `ethereum:pay-${ADDRESS}@8453?value=1e18`, data: { ...payment, chain_id: '0x2105' } },
  { text: `ethereum:${TOKEN}/transfer?address=${ADDRESS}&uint256=1`, data: { ...payment, chain_id: '0x1' } },
  { text: `ethereum:${TOKEN}@1/transfer?address=${ADDRESS}`, data: { ...payment, chain_id: '0x1' } },
  { text: `ethereum:${TOKEN}/transfer`, data: {} },
  { text: `ethereum:${ADDRESS}@0`, data: {} },
  { text: `ethereum:${ADDRESS}@9007199254740993`, data: {} },
  { text: `bitcoin:${BITCOIN}?amount=0.1&label=Shop`, data: { target_address: BITCOIN } },
  { text: `BITCOIN:${BITCOIN.toUpperCase()}?AMOUNT=0.1&LIGHTNING=LNBC1`, data: { target_address: BITCOIN } },
  { text: `bitcoin:${BITCOIN}?req-somethingnew=1`, data: {} },
  { text: `BITCOIN:${BITCOIN.toUpperCase()}`, data: { target_address: BITCOIN } },
  { text: `solana:${SOLANA}`, data: { target_address: SOLANA } },
  { text: SOLANA, data: { target_address: SOLANA } },
  // Without the memo or the reference, the recipient could not match the payment to its sender.
  { text: `stellar:${STELLAR}?memo=104`, data: {} },
  { text: `solana:${SOLANA}?amount=1&reference=${SOLANA}`, data: {} },
  { text: ADDRESS.slice(0, -1), data: {} },
  { text: ADDRESS.replace('C5', 'c5'), data: {} },
  { text: 'abandon '.repeat(12), data: {} },
  { text: '', data: {} },
])('reads $text', ({ text, data }) => {
  expect(readScannedText(text)).toEqual(data);
});
