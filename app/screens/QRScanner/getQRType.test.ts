import { TEST_MNEMONIC } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { RouteNames } from '~/navigation/routes';
import { getQRType, QRType } from './getQRType';

const ADDRESS = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const origin = RouteNames.SEND_FLOW.SEND_TO;

it.each([
  { text: TEST_MNEMONIC, origin, type: QRType.SEED_PHRASE },
  { text: 'x'.repeat(64), origin, type: QRType.PRIVATE_KEY },
  { text: `0X${'a'.repeat(64)}`, type: QRType.PRIVATE_KEY },
  { text: 'https://example.com', origin, type: QRType.SEND_FLOW },
  { text: ADDRESS, type: QRType.SEND_FLOW },
  { text: `ethereum:${ADDRESS}@1`, type: QRType.SEND_FLOW },
  { text: ADDRESS.replace('x', 'X'), type: QRType.DEEPLINK },
  { text: 'https://example.com/?uri=wc:1', type: QRType.WALLET_CONNECT },
  { text: 'https://example.com/#nembra-sync:1', type: QRType.DEEPLINK },
  { text: 'HTTPS://example.com', type: QRType.URL },
  { text: 'plain words', type: QRType.DEEPLINK },
])('reads $text as a $type', ({ text, origin, type }) => {
  expect(getQRType(text, origin)).toBe(type);
});
