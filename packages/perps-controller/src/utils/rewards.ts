import { toCaipAccountId, toChecksumAddress } from '@nembra/primitives';
import type { PerpsPlatformDependencies } from '../types/platform';
import { ensureError } from './errors';

type Logger = PerpsPlatformDependencies['logger'];

/**
 * `eip155:<chain>:<checksummed address>`, for a chain id with or without "0x"; null for an invalid chain or address.
 */
export function formatAccountToCaipAccountId(address: string, chainId: string, logger?: Logger): string | null {
  try {
    const chain = Number.parseInt(chainId, chainId.startsWith('0x') ? 16 : 10);
    if (Number.isNaN(chain)) throw new Error(`Invalid chain ID: ${chainId}`);
    return toCaipAccountId(`eip155:${chain}`, toChecksumAddress(address));
  } catch (error) {
    const context = { name: 'rewardsUtils.formatAccountToCaipAccountId', data: { address, chainId } };
    logger?.error(ensureError(error, context.name), { context });
    return null;
  }
}

/** Whether a text is the id of an EVM account. */
export function isCaipAccountId(value: unknown): value is `eip155:${string}:${string}` {
  return typeof value === 'string' && /^eip155:[^:]*:/.test(value);
}

export function handleRewardsError(
  error: unknown,
  logger?: Logger,
  additionalContext?: Record<string, unknown>,
): string {
  const context = { name: 'rewardsUtils.handleRewardsError', data: { additionalContext } };
  logger?.error(ensureError(error, context.name), { context });
  return 'Rewards operation failed';
}
