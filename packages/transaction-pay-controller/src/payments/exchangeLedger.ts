import { correctedNow } from '@nembra/controller-host';
import { AddressSchema, type Hex, isSameHex, TimeMsSchema, toHex, usableEntries } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import * as v from 'valibot';
import { HYPERCORE_USDC_DECIMALS } from '../constants';
import type { TransactionPayControllerMessenger } from '../types';
import { askService } from '../utils/askService';

// The perpetuals exchange is not a chain. Its ledger shows which dollars have arrived.

const LedgerSchema = usableEntries(
  v.object({
    time: TimeMsSchema,
    delta: v.union([
      v.object({ type: v.literal('deposit'), usdc: v.string() }),
      v.object({ type: v.literal('internalTransfer'), usdc: v.string(), destination: AddressSchema }),
      v.object({
        type: v.literal('send'),
        token: v.literal('USDC'),
        amount: v.string(),
        destination: AddressSchema,
        user: AddressSchema,
      }),
    ]),
  }),
);
const DAY_MS = 24 * 3_600_000;

/** The newest entry's time by the exchange's clock; it replaces a block number. */
export async function noteLedger(account: Hex, messenger: TransactionPayControllerMessenger) {
  const now = correctedNow();
  const entries = await readLedger(account, now - DAY_MS, messenger);
  const newest = Math.max(now - DAY_MS, ...entries.map(({ time }) => time));
  return { balance: '0', block: toHex(newest) };
}

/** In smallest units. */
export async function sumLedgerArrivals(
  account: Hex,
  { block }: { block: Hex },
  messenger: TransactionPayControllerMessenger,
): Promise<bigint> {
  const entries = await readLedger(account, Number(block) + 1, messenger);
  return entries.reduce((sum, { delta }) => {
    const isOutgoing = delta.type !== 'deposit' && !isSameHex(delta.destination, account);
    const isToItself = delta.type === 'send' && isSameHex(delta.user, account);
    if (isOutgoing || isToItself) return sum;
    const dollars = new BigNumber(delta.type === 'send' ? delta.amount : delta.usdc);
    return dollars.gt(0) ? sum + BigInt(dollars.shiftedBy(HYPERCORE_USDC_DECIMALS).toFixed(0)) : sum;
  }, 0n);
}

async function readLedger(user: Hex, startTime: number, messenger: TransactionPayControllerMessenger) {
  const { hyperliquidUrl } = messenger.call('TransactionPayController:getServices');
  const answer = await askService(`${hyperliquidUrl}/info`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ type: 'userNonFundingLedgerUpdates', user, startTime }),
  });
  return v.parse(LedgerSchema, answer);
}
