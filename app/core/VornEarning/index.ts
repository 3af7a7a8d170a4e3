import { perVornWallet } from '~/core/VornWallet';
import { VornDailyPool } from './VornDailyPool';
import { VornPrivateClaims } from './VornPrivateClaims';
import { VornStaking } from './VornStaking';

/** A wallet's stake, its balance in the daily pool and its private claims. They outlast the screens that show them. */
export const getVornStaking = perVornWallet((context, watch) => new VornStaking(context, watch));
export const getVornDailyPool = perVornWallet((context, watch) => new VornDailyPool(context, watch));
export const getVornPrivateClaims = perVornWallet((context, watch) => new VornPrivateClaims(context, watch));

export { canTakeVornOut, type VornDailyPoolState, type VornPoolAction, type VornPoolQuote } from './VornDailyPool';
export type { VornPrivateClaimsState } from './VornPrivateClaims';
export { AUTO_COMPOUND_INTERVAL_SECONDS, type VornStakingAction, type VornStakingState } from './VornStaking';
