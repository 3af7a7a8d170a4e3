import { expect, it } from 'vitest';
import { extractURLParams } from '~/core/DeeplinkManager';
import { readPaymentLink } from './readPaymentLink';

const MAYA = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const TOKEN = '0x5FbDB2315678afecb367f032d93F642f64180aa3';

const read = (link: string) =>
  readPaymentLink(link, extractURLParams(`https://link.vornel.example/send${link}`).params);

it.each([
  [`/${MAYA}`, { recipient: MAYA }],
  [`/pay-${MAYA}@8453?value=2.014e18&gas=10`, { recipient: MAYA, chainId: '0x2105', units: '2014000000000000000' }],
  [`/${MAYA}?value=1.5e+21`, { recipient: MAYA, units: '1500000000000000000000' }],
  [
    `/${TOKEN}@1/transfer?address=${MAYA}&uint256=15e5`,
    { recipient: MAYA, chainId: '0x1', token: TOKEN, units: '1500000' },
  ],
  [`/${TOKEN}/transfer?address=${MAYA}`, { recipient: MAYA, token: TOKEN }],
])('reads %s', (link, request) => {
  expect(read(link)).toEqual(request);
});

it.each([
  [`/${TOKEN}/approve?address=${MAYA}&uint256=1`, 'unknown_function'],
  [`/${TOKEN}?address=${MAYA}&uint256=1`, 'unknown_function'],
  [`/${TOKEN}/transfer?address=${TOKEN}&uint256=1`, 'unreadable'],
  [`/${TOKEN}/transfer?uint256=1`, 'unreadable'],
  [`/${TOKEN}/transfer?address=${MAYA}&address=${TOKEN}&uint256=1`, 'unreadable'],
  [`/${TOKEN}/transfer?address=${MAYA}&value=1`, 'unreadable'],
  [`/${MAYA}?value=1&value=2`, 'unreadable'],
  [`/${MAYA}?value=1.5`, 'unreadable'],
  [`/${MAYA}?value=-1`, 'unreadable'],
  [`/${MAYA}?value=0x10`, 'unreadable'],
  [`/${MAYA}?value=1e999999999`, 'unreadable'],
  [`/${MAYA}@99999999999999999999`, 'unreadable'],
  [`/${MAYA.replace('C5', 'c5')}?value=1`, 'unreadable'],
  ['/maya.eth?value=1', 'unreadable'],
])('refuses %s: %s', (link, code) => {
  expect(() => read(link)).toThrow(expect.objectContaining({ code }));
});
