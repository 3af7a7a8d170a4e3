/*
 * Fetches pooled staking data and validates it: stakes, eligibility and rewards for accounts,
 * metadata and APYs for vaults. Queries are built by buildUrlWithParams, which leaves out empty
 * values, and answers that fail their schema reject.
 */
import { parse } from 'valibot';
import { BaseApiService } from './BaseApiService';
import { buildUrlWithParams } from './buildUrlWithParams';
import type { DailyReward, PooledStakesAnswer, VaultApyAverages, VaultDailyApy, VaultMetadata } from './records';
import {
  DailyRewardsSchema,
  EligibilitySchema,
  PooledStakesSchema,
  VaultApyAveragesSchema,
  VaultDailyApysSchema,
  VaultMetadataSchema,
} from './schemas';

export const DEFAULT_USER_DAILY_REWARDS_DAYS = 730;

/** Loads the staking pools, by decimal chain id, and the accounts' stakes. */
export class PooledStakingApiService extends BaseApiService {
  /** With `resetCache` the service reads the chain again. */
  async getPooledStakes(addresses: string[], chainId: number, resetCache = false): Promise<PooledStakesAnswer> {
    // A false resetCache is left out of the query, so the parameter is sent only as
    // resetCache=true. Several addresses are joined into one accounts parameter.
    const path = buildUrlWithParams(`pooled-staking/stakes/${chainId}`, { accounts: addresses, resetCache });
    return parse(PooledStakesSchema, await this.fetchFromApi(path));
  }

  /**
   * Gives a single answer for the whole list, so a caller who needs it for one account passes just
   * that address.
   */
  async getPooledStakingEligibility(addresses: string[]): Promise<{ eligible: boolean }> {
    const path = buildUrlWithParams('pooled-staking/eligibility', { addresses });
    return parse(EligibilitySchema, await this.fetchFromApi(path));
  }

  async getVaultData(chainId: number): Promise<VaultMetadata> {
    return parse(VaultMetadataSchema, await this.fetchFromApi(`pooled-staking/vault/${chainId}`));
  }

  async getVaultDailyApys(chainId: number, days: number, order: 'asc' | 'desc'): Promise<VaultDailyApy[]> {
    // Zero days would be dropped from the query like any empty value, leaving the period to the
    // service.
    const path = buildUrlWithParams(`pooled-staking/vault/${chainId}/apys`, { days, order });
    return parse(VaultDailyApysSchema, await this.fetchFromApi(path));
  }

  async getVaultApyAverages(chainId: number): Promise<VaultApyAverages> {
    return parse(VaultApyAveragesSchema, await this.fetchFromApi(`pooled-staking/vault/${chainId}/apys/averages`));
  }

  /** An account's rewards by day, the newest first. */
  async getUserDailyRewards(
    chainId: number,
    address: string,
    days = DEFAULT_USER_DAILY_REWARDS_DAYS,
  ): Promise<DailyReward[]> {
    // The chain and the account are in the path; only the period is a query parameter, 730 days
    // unless given.
    const path = buildUrlWithParams(`pooled-staking/rewards/${chainId}/${address}`, { days });
    return parse(DailyRewardsSchema, await this.fetchFromApi(path));
  }
}
