import { selectAssetByKey, selectSortedAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { keepEqualResult } from '~/selectors/createDeepEqualSelector';
import type { RootState } from '~/store/types';
import type { AssetKey } from '~/util/assets';

/** The home draws all its rows at once, so it costs the same however many tokens there are. */
const MOST_ROWS = 10;

/** The rows of the home: what is held. Empty coins stay in the full list. */
export const selectHomeTokenKeys = keepEqualResult((state: RootState): AssetKey[] => {
  const held: AssetKey[] = [];
  for (const key of selectSortedAssetsBySelectedAccountGroup(state)) {
    if (selectAssetByKey(state, key)?.rawBalance !== '0x0') held.push(key);
    if (held.length === MOST_ROWS) break;
  }
  return held;
});
