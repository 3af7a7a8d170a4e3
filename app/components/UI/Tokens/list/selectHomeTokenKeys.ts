import { selectAssetByKey, selectSortedAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { keepEqualResult } from '~/selectors/createDeepEqualSelector';
import type { RootState } from '~/store/types';
import type { AssetKey } from '~/util/assets';

/** The home draws all its rows at once, so it costs the same however many tokens there are. */
const MOST_ROWS = 10;
const FEWEST_ROWS = 4;

/** The rows of the home. What is held comes first: a token without a price must not stand behind ten empty coins. */
export const selectHomeTokenKeys = keepEqualResult((state: RootState): AssetKey[] => {
  const held: AssetKey[] = [];
  const empty: AssetKey[] = [];
  for (const key of selectSortedAssetsBySelectedAccountGroup(state)) {
    (selectAssetByKey(state, key)?.rawBalance === '0x0' ? empty : held).push(key);
    if (held.length === MOST_ROWS) break;
  }
  return [...held, ...empty].slice(0, Math.max(held.length, FEWEST_ROWS));
});
