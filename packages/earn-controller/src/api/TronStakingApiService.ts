/*
 * Fetches the witnesses of a Tron chain, optionally narrowed to one type. The chain and the type
 * are checked before the request, and later failures are wrapped in an error that names both.
 */
import { toErrorMessage } from '@nembra/primitives';
import { parse } from 'valibot';
import { ChainId } from '../chains';
import { BaseApiService } from './BaseApiService';
import { buildUrlWithParams } from './buildUrlWithParams';
import type { TronWitnesses } from './records';
import { WitnessesSchema } from './schemas';

export const TronWitnessType = { ALL: 0, SUPER_REPRESENTATIVE: 1, PARTNER: 2, CANDIDATE: 3 } as const;
/**
 * Shares its name with the constant, so one import serves as value and as type.
 */
export type TronWitnessType = (typeof TronWitnessType)[keyof typeof TronWitnessType];
export const DEFAULT_WITNESS_TYPE = TronWitnessType.ALL;

const { TRON_MAINNET, TRON_NILE, TRON_SHASTA } = ChainId;

export function isSupportedTronChain(chainId: number | undefined): boolean {
  return chainId === TRON_MAINNET || chainId === TRON_NILE || chainId === TRON_SHASTA;
}

export function isTronWitnessType(value: unknown): value is TronWitnessType {
  // Compares without conversion, so 2 passes while 1.5 and the string "2" do not.
  return Object.values<unknown>(TronWitnessType).includes(value);
}

/** Loads the witnesses that holders of TRX can vote for. */
export class TronStakingApiService extends BaseApiService {
  async getWitnesses(chainId: number, witnessType: TronWitnessType = DEFAULT_WITNESS_TYPE): Promise<TronWitnesses> {
    if (!isSupportedTronChain(chainId)) {
      throw new Error(
        `Tron staking is not supported on chainId: ${chainId}. Supported chains: TRON_MAINNET (${TRON_MAINNET}), TRON_NILE (${TRON_NILE}), TRON_SHASTA (${TRON_SHASTA})`,
      );
    }
    if (!isTronWitnessType(witnessType)) {
      throw new Error(`Invalid witnessType: ${witnessType}. Must be a valid TronWitnessType enum value (0-3)`);
    }
    try {
      // ALL is 0, which the query builder leaves out, so the service gets no filter; type 2 gives
      // ?witnessType=2.
      const path = buildUrlWithParams(`tron-staking/${chainId}/witnesses`, { witnessType });
      return parse(WitnessesSchema, await this.fetchFromApi(path));
    } catch (error) {
      // Covers failed requests and answers that do not fit the schema. The first error stays
      // available as cause.
      throw new Error(
        `Failed to fetch Tron witnesses for chainId ${chainId} with witnessType ${witnessType}: ${toErrorMessage(error)}`,
        { cause: error },
      );
    }
  }
}
