import type { AggregatedAsset, StakedPosition } from '@nembra/asset-views';
import type { TokenSortConfig } from '@nembra/preferences-controller';
import { BtcScope, CHAIN_IDS, SolScope, TrxScope, XlmScope } from '@nembra/primitives';
import type { AssetKey } from './types';

export const DEFAULT_TOKEN_SORT_CONFIG: TokenSortConfig = {
  key: 'tokenFiatAmount',
  order: 'dsc',
  sortCallback: 'stringNumeric',
};
export const NAME_TOKEN_SORT_CONFIG: TokenSortConfig = { key: 'name', order: 'asc', sortCallback: 'alphaNumeric' };

/** Native coins of equal value are sorted by their place in this list, last one first. */
const CHAIN_PRIORITY: readonly string[] = [
  CHAIN_IDS.POLYGON,
  CHAIN_IDS.OPTIMISM,
  CHAIN_IDS.BSC,
  CHAIN_IDS.ARBITRUM,
  CHAIN_IDS.BASE,
  TrxScope.Mainnet,
  BtcScope.Mainnet,
  SolScope.Mainnet,
  XlmScope.Pubnet,
  CHAIN_IDS.TIVRA_MAINNET,
  CHAIN_IDS.MAINNET,
];

type SortableAsset = Pick<AggregatedAsset, 'name' | 'isNative' | 'chainId' | 'fiat'>;

/** The sorted rows of a token list, without duplicates. A staked coin is listed only if its native coin is. */
export function mergeStakedSortAndDedupeAssets(
  assets: AggregatedAsset[],
  stakedPositions: StakedPosition[],
  sortConfig: TokenSortConfig,
  onlyPositive = false,
): AssetKey[] {
  const staked = assets
    .filter(({ isNative }) => isNative)
    .flatMap(
      (coin) =>
        stakedPositions.find(({ chainId, accountId }) => chainId === coin.chainId && accountId === coin.accountId)
          ?.stakedAsset ?? [],
    );
  const listed = [...assets, ...staked].filter(({ balance }) => !onlyPositive || Number.parseFloat(balance) > 0);

  const keys = new Map<string, AssetKey>();
  for (const { assetId, chainId, isStaked = false } of sortAssetsWithPriority(listed, sortConfig)) {
    const key = { address: assetId, chainId, isStaked };
    keys.set(getAssetKeyText(key), key);
  }
  return [...keys.values()];
}

export function getAssetKeyText({
  address,
  chainId,
  isStaked = false,
}: Omit<AssetKey, 'isStaked'> & { isStaked?: boolean }): string {
  // Only EVM addresses are case-insensitive.
  return `${address.startsWith('0x') ? address.toLowerCase() : address}-${chainId}-${isStaked}`;
}

/** Sorts by name in ascending order, or by value in descending order; the order of `sortConfig` is ignored. */
export function sortAssetsWithPriority<Asset extends SortableAsset>(
  assets: Asset[],
  { key }: TokenSortConfig,
): Asset[] {
  return key === 'name' ? sortAssets(assets, NAME_TOKEN_SORT_CONFIG) : [...assets].sort(compareFiatBalanceWithPriority);
}

export function compareFiatBalanceWithPriority(one: SortableAsset, other: SortableAsset): number {
  return (
    (other.fiat?.balance ?? 0) - (one.fiat?.balance ?? 0) ||
    Number(other.isNative) - Number(one.isNative) ||
    (one.isNative ? CHAIN_PRIORITY.indexOf(other.chainId) - CHAIN_PRIORITY.indexOf(one.chainId) : 0) ||
    compareTexts(one.name, other.name)
  );
}

/** Returns a sorted copy. `key` is a dotted path; items without a value there are last in either order. */
export function sortAssets<Item>(
  items: readonly Item[],
  { key, order = 'asc', sortCallback }: { key: string; order?: 'asc' | 'dsc'; sortCallback?: string },
): Item[] {
  const path = key.split('.');
  const read = (item: unknown) => path.reduce((value, name) => (value as Record<string, unknown> | null)?.[name], item);
  const compare = COMPARATORS.get(sortCallback) ?? comparePlainly;
  return [...items].sort((oneItem, otherItem) => {
    const [one, other] = [read(oneItem) ?? undefined, read(otherItem) ?? undefined];
    if (one === undefined || other === undefined) return Number(one === undefined) - Number(other === undefined);
    return order === 'asc' ? compare(one, other) : -compare(one, other);
  });
}

const COMPARATORS = new Map<string | undefined, (one: unknown, other: unknown) => number>([
  ['stringNumeric', (one, other) => Number((toNumber(one) - toNumber(other)).toFixed(5))],
  ['alphaNumeric', (one, other) => compareTexts(String(one), String(other))],
  ['numeric', (one, other) => Number(one) - Number(other)],
  ['date', (one, other) => new Date(one as string).getTime() - new Date(other as string).getTime()],
]);

// `localeCompare` creates a collator at every call, which is slow on a phone.
const collator = new Intl.Collator();

function compareTexts(one: string, other: string): number {
  return collator.compare(one, other);
}

function toNumber(value: unknown): number {
  return Number.parseFloat(String(value));
}

function comparePlainly(one: unknown, other: unknown): number {
  return Number((one as string) > (other as string)) - Number((one as string) < (other as string));
}
