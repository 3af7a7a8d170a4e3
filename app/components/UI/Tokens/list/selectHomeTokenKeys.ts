import { selectAssetByKey, selectSortedAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { keepEqualResult } from '~/selectors/createDeepEqualSelector';
import type { RootState } from '~/store/types';
import type { AssetKey } from '~/util/assets';

/** The home renders all its rows at once, so their number is limited. */
const MOST_ROWS = 10;

/** The tokens on the home: those with a balance. The full list also has empty native coins. */
export const selectHomeTokenKeys = keepEqualResult((state: RootState): AssetKey[] => {
  const held: AssetKey[] = [];
  for (const key of selectSortedAssetsBySelectedAccountGroup(state)) {
    if (selectAssetByKey(state, key)?.rawBalance !== '0x0') held.push(key);
    if (held.length === MOST_ROWS) break;
  }
  return held;
});
