/*
 * Compares the contract code on the chain with the configured hashes. The reads run in parallel,
 * so one failed request rejects the whole check; the results are then examined in a fixed order,
 * and the first mismatch throws.
 */
import type { Provider } from '@nembra/network-controller';
import { isHex, isSameHex } from '@nembra/primitives';
import { getVornUsdtSettlementConfig, type VornPublicConfig } from '@nembra/vorn-protocol';
import { keccak256 } from 'viem';

/** Rejects unless the code of the contracts on the chain matches the configuration. */
export async function verifyVornContractDeployments(provider: Provider, config: VornPublicConfig): Promise<void> {
  const settlement = getVornUsdtSettlementConfig(config);
  // Without a staking address, or with legacy staking disabled, the staking contract is neither
  // read nor checked.
  const stakingAddress = config.legacyStakingDisabled === true ? undefined : config.stakingAddress;
  const readCode = (address: string | undefined) =>
    address ? provider.request({ method: 'eth_getCode', params: [address, 'latest'] }) : undefined;
  const [vornCode, usdtCode, stakingCode] = await Promise.all([
    readCode(config.vornToken),
    readCode(settlement?.tokenAddress),
    readCode(stakingAddress),
  ]);

  if (!hasHash(vornCode, config.vornCodeHash)) {
    throw new Error('VORN token deployment does not match backend configuration');
  }
  if (settlement && !hasHash(usdtCode, settlement.codeHash)) {
    throw new Error('USDT token deployment does not match backend configuration');
  }
  if (stakingAddress && !isCode(stakingCode)) {
    throw new Error('VORN staking contract is not deployed on this network');
  }
}

const isCode = (code: unknown) => isHex(code) && code.length % 2 === 0;
/**
 * An answer that is not hex, or has an odd number of digits, counts as a mismatch and is never
 * hashed.
 */
const hasHash = (code: unknown, hash: string) => isHex(code) && isCode(code) && isSameHex(keccak256(code), hash);
