/*
 * Builds the pooled staking, lending and Tron services from the same options, so they share one
 * URL and version. Construction only stores the base URL and sends no request.
 */
import type { EarnApiOptions } from './BaseApiService';
import { LendingApiService } from './LendingApiService';
import { PooledStakingApiService } from './PooledStakingApiService';
import { TronStakingApiService } from './TronStakingApiService';

export class EarnApiService {
  readonly pooledStaking: PooledStakingApiService;
  readonly lending: LendingApiService;
  readonly tronStaking: TronStakingApiService;

  constructor(options: EarnApiOptions) {
    this.pooledStaking = new PooledStakingApiService(options);
    this.lending = new LendingApiService(options);
    this.tronStaking = new TronStakingApiService(options);
  }
}
