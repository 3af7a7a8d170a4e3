import { reactQueryService } from '~/core/ReactQueryService';
import { predictBalanceKeys, predictMarketKeys, predictPositionsKeys } from './keys';

/**
 * Call it when the venue has refused an order or its price: the market may have been decided, or the shares sold on
 * another phone.
 */
export function readMarketAgain(marketId: string): void {
  for (const queryKey of [predictMarketKeys.detail(marketId), predictPositionsKeys.all(), predictBalanceKeys.all()]) {
    // A request that is already running continues. Otherwise a slow one would never end, as refusals follow each other.
    void reactQueryService.queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });
  }
}
