import { BUILDER_FEE_CONFIG, type PerpsFeeResolution } from '@nembra/perps-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { getPerpsAddress } from '~/core/Perps';

/** Returns the member's discount on the wallet's own fee, for the trading account. Undefined while it is unknown. */
export async function resolvePerpsFee(): Promise<PerpsFeeResolution | undefined> {
  const address = getPerpsAddress();
  if (!address) return undefined;
  const { RewardsController } = EngineHolder.context;
  const baseFeeBips = BUILDER_FEE_CONFIG.MaxFeeTenthsBps / 10;
  const discountBips = await RewardsController.getPerpsDiscountForAccount(`eip155:0:${address}`, baseFeeBips);
  return discountBips ? { discountBips, source: 'rewards' } : undefined;
}
