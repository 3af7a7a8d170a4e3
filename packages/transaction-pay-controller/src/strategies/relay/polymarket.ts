import { createModuleLogger, wait } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { decodeFunctionData, encodeFunctionData, parseAbi } from 'viem';
import { CHAIN_ID_POLYGON, POLYGON_PUSD_ADDRESS, POLYGON_USDCE_ADDRESS } from '../../constants';
import type { PolymarketCallbacks, TransactionPayControllerMessenger, TransactionPayQuote } from '../../types';
import { projectLogger } from '../../utils/log';
import { getLiveTokenBalance } from '../../utils/tokens';

const log = createModuleLogger(projectLogger, 'polymarket');

export const POLYMARKET_COLLATERAL_OFFRAMP_POLYGON = '0x2957922Eb93258b93368531d39fAcCA3B4dC5854';
export const POLYMARKET_COLLATERAL_ONRAMP_POLYGON = '0x93070a847efEf7F70739046A929D47a521F5B8ee';
export const SWEEP_BALANCE_RETRY_ATTEMPTS = 5;
export const SWEEP_BALANCE_RETRY_DELAY_MS = 1_000;
export const SWEEP_RELAYER_SETTLE_DELAY_MS = 3_000;

const ERC20_ABI = parseAbi([
  'function approve(address spender, uint256 amount)',
  'function transfer(address recipient, uint256 amount)',
]);
const COLLATERAL_ABI = parseAbi([
  'function unwrap(address asset, address recipient, uint256 amount)',
  'function wrap(address asset, address recipient, uint256 amount)',
]);

/** The parts of a quote that are read here: the calls that tell where the provider expects its input. */
type RelaySteps = { steps: { id: string; kind: string; items: { data?: unknown }[] }[] };
type CollateralMove = { asset: Hex; recipient: Hex; amount: bigint };
export type DepositWalletCall = { target: Hex; value: string; data: Hex };
export type DepositWalletBatch = Parameters<PolymarketCallbacks['submitDepositWalletBatch']>[0];

export const encodeApprove = (spender: Hex, amount: bigint): Hex =>
  encodeFunctionData({ abi: ERC20_ABI, functionName: 'approve', args: [spender, amount] });
export const encodeUnwrap = ({ asset, recipient, amount }: CollateralMove): Hex =>
  encodeFunctionData({ abi: COLLATERAL_ABI, functionName: 'unwrap', args: [asset, recipient, amount] });
export const encodeWrap = ({ asset, recipient, amount }: CollateralMove): Hex =>
  encodeFunctionData({ abi: COLLATERAL_ABI, functionName: 'wrap', args: [asset, recipient, amount] });

export function extractErc20TransferRecipient(data: Hex): Hex {
  const { functionName, args } = decodeFunctionData({ abi: ERC20_ABI, data });
  if (functionName !== 'transfer') throw new Error('The call transfers no tokens');
  return args[0];
}

/** Sends the payment's input from the deposit wallet to the provider, unwrapping it on the way. */
export async function submitPolymarketWithdraw(
  quote: TransactionPayQuote<RelaySteps>,
  eoa: Hex,
  messenger: TransactionPayControllerMessenger,
): Promise<{ sourceHash: Hex; preSubmitUsdceBalance: bigint }> {
  const depositWallet = await getDepositWalletAddress(messenger, eoa);
  const relayDepositAddress = extractRelayDepositAddress(quote.original);
  const amount = BigInt(quote.sourceAmount.raw);
  const preSubmitUsdceBalance = await readUsdceBalanceOrZero(messenger, depositWallet);
  log('Submitting unwrap batch to Relay deposit address', {
    depositWalletAddress: depositWallet,
    relayDepositAddress,
    amount,
    preSubmitUsdceBalance,
  });
  const calls = buildDepositWalletUnwrapCalls(relayDepositAddress, amount).map((call) => ({ ...call, value: '0' }));
  const { sourceHash } = await submitDepositWalletBatch(messenger, { eoa, depositWallet, calls });
  return { sourceHash, preSubmitUsdceBalance };
}

/** The address at which the provider expects the input. */
export function extractRelayDepositAddress({ steps }: RelaySteps): Hex {
  const deposit = steps.find(({ id }) => id === 'deposit');
  if (deposit?.kind !== 'transaction') {
    throw new Error('Polymarket deposit wallet withdraw: Relay quote has no deposit step');
  }
  const data = (deposit.items[0]?.data as { data?: Hex } | undefined)?.data;
  if (!data) throw new Error('Polymarket deposit wallet withdraw: Relay quote deposit step is missing calldata');
  return extractErc20TransferRecipient(data);
}

export const buildDepositWalletUnwrapCalls = (recipient: Hex, amount: bigint): Omit<DepositWalletCall, 'value'>[] => [
  { target: POLYGON_PUSD_ADDRESS, data: encodeApprove(POLYMARKET_COLLATERAL_OFFRAMP_POLYGON, amount) },
  {
    target: POLYMARKET_COLLATERAL_OFFRAMP_POLYGON,
    data: encodeUnwrap({ asset: POLYGON_USDCE_ADDRESS, recipient, amount }),
  },
];

export async function submitDepositWalletBatch(
  messenger: TransactionPayControllerMessenger,
  request: DepositWalletBatch,
): Promise<{ sourceHash: Hex }> {
  const { eoa, depositWallet, calls } = request;
  log('Polymarket callback: submitDepositWalletBatch', { eoa, depositWallet, callCount: calls.length });
  const result = await messenger.call('TransactionPayController:polymarketSubmitDepositWalletBatch', request);
  log('Polymarket callback: submitDepositWalletBatch returned', { sourceHash: result.sourceHash });
  return result;
}

export const getDepositWalletAddress = (messenger: TransactionPayControllerMessenger, eoa: Hex): Promise<Hex> =>
  messenger.call('TransactionPayController:polymarketGetDepositWalletAddress', { eoa });

const readUsdceBalance = async (messenger: TransactionPayControllerMessenger, address: Hex): Promise<bigint> =>
  BigInt(await getLiveTokenBalance(messenger, address, CHAIN_ID_POLYGON, POLYGON_USDCE_ADDRESS));

export async function readUsdceBalanceOrZero(
  messenger: TransactionPayControllerMessenger,
  address: Hex,
): Promise<bigint> {
  try {
    return await readUsdceBalance(messenger, address);
  } catch (error) {
    log('USDC.e balance read failed, defaulting to zero', error);
    return 0n;
  }
}

/** Undefined when the balance cannot be read. With a threshold, waits a while for a higher balance. */
export async function readDepositWalletUsdceBalance(
  messenger: TransactionPayControllerMessenger,
  depositWalletAddress: Hex,
  waitForBalanceAbove?: bigint,
): Promise<bigint | undefined> {
  const attempts = waitForBalanceAbove === undefined ? 1 : SWEEP_BALANCE_RETRY_ATTEMPTS;
  let balance: bigint | undefined;
  for (let attempt = 1; attempt <= attempts; attempt++) {
    if (attempt > 1) await wait(SWEEP_BALANCE_RETRY_DELAY_MS);
    try {
      balance = await readUsdceBalance(messenger, depositWalletAddress);
    } catch (error) {
      log('USDC.e sweep: failed to read deposit wallet balance', error);
      return undefined;
    }
    const details = { depositWalletAddress, balance, attempt, waitForBalanceAbove };
    log('USDC.e sweep: deposit wallet balance', details);
    if (waitForBalanceAbove === undefined || balance > waitForBalanceAbove) break;
  }
  return balance;
}

/** Wraps what a payment has left in the deposit wallet, usually a refund, so that it counts as balance there again. */
export async function sweepPolymarketDepositWallet(
  eoa: Hex,
  messenger: TransactionPayControllerMessenger,
  { relayStatus, preSubmitUsdceBalance }: { relayStatus: string; preSubmitUsdceBalance: bigint },
): Promise<void> {
  const threshold = ['refund', 'refunded'].includes(relayStatus) ? preSubmitUsdceBalance : undefined;
  const depositWallet = await getDepositWalletAddress(messenger, eoa);
  const amount = await readDepositWalletUsdceBalance(messenger, depositWallet, threshold);
  if (amount === undefined) return;
  if (amount === 0n) {
    log('USDC.e sweep: nothing to wrap');
    return;
  }
  if (threshold !== undefined && amount > threshold) {
    log('USDC.e sweep: waiting for relayer RPC to catch up to new balance');
    await wait(SWEEP_RELAYER_SETTLE_DELAY_MS);
  }
  const wrap = encodeWrap({ asset: POLYGON_USDCE_ADDRESS, recipient: depositWallet, amount });
  const calls = [
    { target: POLYGON_USDCE_ADDRESS, value: '0', data: encodeApprove(POLYMARKET_COLLATERAL_ONRAMP_POLYGON, amount) },
    { target: POLYMARKET_COLLATERAL_ONRAMP_POLYGON, value: '0', data: wrap },
  ] satisfies DepositWalletCall[];
  try {
    await submitDepositWalletBatch(messenger, { eoa, depositWallet, calls });
  } catch (error) {
    log('USDC.e sweep: batch submission failed', error);
  }
}
