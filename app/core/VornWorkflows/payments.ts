import { correctedNow, wait } from '@nembra/controller-host';
import type { Provider } from '@nembra/network-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import { NoLongerDueError } from '@nembra/transaction-controller';
import type { VornPaymentAsset, VornPublicConfig } from '@nembra/vorn-protocol';
import { keccak256 } from 'viem';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import {
  preflightVornTokenTransfer,
  readTokenDecimals,
  VornPaymentError,
  VornTransactionPendingError,
  verifyVornContractDeployments,
} from '~/util/vorn/transactions';
import { isRetryablePaymentSyncError } from './paymentEvidence';

const RETRY_PAUSES_MS = [1_000, 3_000, 8_000];

/**
 * Repeats a request that can safely be repeated a few times, because it may have worked although its answer was lost.
 */
export async function retrySync<Answer>(send: () => Promise<Answer>, assertCanContinue: () => void): Promise<Answer> {
  for (const pauseMs of RETRY_PAUSES_MS) {
    try {
      return await send();
    } catch (error) {
      if (!isRetryablePaymentSyncError(error)) throw error;
    }
    await wait(pauseMs);
    assertCanContinue();
  }
  return send();
}

/**
 * Reports a confirmed payment to the back end. If the back end does not answer, the payment counts as waiting to be
 * booked.
 */
export async function bookPayment<Answer>(
  txHash: string,
  send: () => Promise<Answer>,
  assertCanContinue: () => void,
): Promise<Answer> {
  try {
    return await retrySync(send, assertCanContinue);
  } catch (error) {
    throw isRetryablePaymentSyncError(error) ? new VornTransactionPendingError(txHash) : error;
  }
}

/** Throws if the record must not be paid any more. Another phone with this wallet may have paid it meanwhile. */
export function requireDue({ isPaid, isOpen, expiresAt }: { isPaid: boolean; isOpen: boolean; expiresAt: string }) {
  if (isPaid) throw new NoLongerDueError('paid');
  if (!isOpen || isPast(expiresAt)) throw new NoLongerDueError('ended');
}

/** Compares with the back end's time, because the back end has set the date. */
export const isPast = (dateTime: string): boolean => Date.parse(dateTime) <= correctedNow();

const verified = new Set<string>();

/** Compares the configured contracts with the chain before the first payment. */
export async function requireVornContracts(config: VornPublicConfig): Promise<void> {
  const { vornCodeHash, usdtCodeHash, stakingAddress, legacyStakingDisabled } = config;
  const assets = [config, ...(config.paymentRoutes ?? [])].flatMap(({ paymentAssets = [] }) => paymentAssets);
  const tokens: Token[] = [
    { symbol: 'VORN', tokenAddress: config.vornToken, decimals: config.vornDecimals },
    { symbol: 'USDT', tokenAddress: config.usdtToken, decimals: config.usdtDecimals },
    ...assets,
  ];
  const named = tokens.map(({ tokenAddress, decimals, codeHash }) => [tokenAddress, decimals, codeHash]);
  const own = [config.chainHex, vornCodeHash, usdtCodeHash, stakingAddress, legacyStakingDisabled];
  const key = JSON.stringify([...own, named]);
  if (verified.has(key)) return;
  const { provider } = await requireVornNetworkClient(config, true);
  await verifyVornContractDeployments(provider, config);
  await Promise.all(tokens.map((token) => requireToken(provider, token)));
  verified.add(key);
}

type Token = Pick<VornPaymentAsset, 'symbol' | 'tokenAddress' | 'decimals' | 'codeHash'>;

async function requireToken(provider: Provider, { tokenAddress, decimals, codeHash, symbol }: Token): Promise<void> {
  const own = await readTokenDecimals(provider, tokenAddress);
  // With wrong decimals, the wallet could pay many times the typed amount.
  if (own !== undefined && own !== BigInt(decimals)) {
    throw new Error(`${symbol} token has other decimals than the backend configuration`);
  }
  if (!codeHash) return;
  const code = await provider.request({ method: 'eth_getCode', params: [tokenAddress, 'latest'] });
  if (!isSameHex(keccak256(code as Hex), codeHash)) {
    throw new Error(`${symbol} token deployment does not match backend configuration`);
  }
}

export type Transfer = { token: string; recipient: string; amountRaw: bigint };

/** Throws unless all transfers can be paid, including fees. Paying only some of them would leave the money stranded. */
export async function preflightTransfers(config: VornPublicConfig, owner: Hex, transfers: Transfer[]): Promise<void> {
  const { provider } = await requireVornNetworkClient(config, true);
  const { chainHex: chainId } = config;
  const checks = await Promise.all(
    transfers.map((transfer) => preflightVornTokenTransfer({ ...transfer, owner, chainId, provider })),
  );
  const feesRaw = checks.reduce((sum, { estimatedGasRaw, gasPriceRaw }) => sum + estimatedGasRaw * gasPriceRaw, 0n);
  if (checks.some(({ nativeBalanceRaw }) => nativeBalanceRaw < feesRaw)) {
    throw new VornPaymentError('INSUFFICIENT_GAS_BALANCE');
  }
}
