import { type Hex, isSameHex, QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import { erc20Abi, pad, parseAbi, parseEventLogs, toHex } from 'viem';
import { CONDITIONAL_TOKEN_DECIMALS } from '../constants';
import type { PredictActivityRecord } from '../types/account';
import { toDollars } from './chain';
import { MATIC_CONTRACTS_V2 } from './contracts';
import { getPolymarketPlatform } from './platform';

const { collateral, conditionalTokens } = MATIC_CONTRACTS_V2;
const SHARES_ABI = parseAbi([
  'event TransferSingle(address indexed operator, address indexed from, address indexed to, uint256 id, uint256 amount)',
]);
const TRANSFER_EVENT = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';
/** The wallet's own fee is collected within a few blocks after the trade. */
const BLOCKS_UNTIL_FEE = 100n;
/** In millionths of a share. The venue rounds what it reports. */
const ROUNDING = 10_000n;

const HexSchema = v.custom<Hex>((value) => typeof value === 'string' && value.startsWith('0x'));
const LogsSchema = v.array(v.object({ address: HexSchema, data: HexSchema, topics: v.array(HexSchema) }));
const ReceiptSchema = v.object({ blockNumber: QuantitySchema, logs: LogsSchema });

type Transfer = { from: Hex; to: Hex; amount: bigint };

/**
 * Reads from the chain what a bet has cost, or a sale has brought, with all fees. In dollars. Undefined if the
 * transaction also contains other trades of the wallet, or is from the time before the venue had its own currency.
 */
export async function readTradeTotal({
  wallet,
  feeCollector,
  activity: { id, entry },
}: {
  wallet: Hex;
  /** Set if the wallet pays a fee of its own for each trade. */
  feeCollector?: Hex;
  activity: Pick<PredictActivityRecord, 'id' | 'entry'>;
}): Promise<number | undefined> {
  const hash = /^0x[\da-f]{64}/i.exec(id)?.[0];
  if (!hash || entry.type === 'claimWinnings' || entry.size === undefined) return undefined;
  const { askPolygon } = getPolymarketPlatform();
  const { blockNumber, logs } = v.parse(ReceiptSchema, await askPolygon('eth_getTransactionReceipt', [hash]));
  const shares = parseEventLogs({ abi: SHARES_ABI, logs: logs as never })
    .filter(({ address }) => isSameHex(address, conditionalTokens))
    .map(({ args }) => args);
  const size = BigInt(Math.round(entry.size * 10 ** CONDITIONAL_TOKEN_DECIMALS));
  const difference = addUp(shares, wallet) - (entry.type === 'buy' ? size : -size);
  if (difference > ROUNDING || difference < -ROUNDING) return undefined;

  const paid = -addUp(readDollars(logs), wallet);
  if (paid === 0n) return undefined;
  const fromBlock = BigInt(blockNumber);
  const filter = {
    address: collateral,
    fromBlock: toHex(fromBlock),
    toBlock: toHex(fromBlock + BLOCKS_UNTIL_FEE),
    topics: [TRANSFER_EVENT, pad(wallet), feeCollector && pad(feeCollector)],
  };
  const fees = feeCollector ? readDollars(v.parse(LogsSchema, await askPolygon('eth_getLogs', [filter]))) : [];
  const total = paid + (fees[0]?.amount ?? 0n);
  return toDollars(entry.type === 'buy' ? total : -total);
}

const readDollars = (logs: v.InferOutput<typeof LogsSchema>): Transfer[] =>
  parseEventLogs({ abi: erc20Abi, eventName: 'Transfer', logs: logs as never })
    .filter(({ address }) => isSameHex(address, collateral))
    .map(({ args: { from, to, value: amount } }) => ({ from, to, amount }));

/** What a wallet has gained in some transfers. */
const addUp = (transfers: readonly Transfer[], wallet: Hex): bigint =>
  transfers.reduce(
    (sum, { from, to, amount }) =>
      sum + (isSameHex(to, wallet) ? amount : 0n) - (isSameHex(from, wallet) ? amount : 0n),
    0n,
  );
