import { getDefaultAssetsControllerState } from '@nembra/assets-controller';
import { formatAddressToAssetId, isHex, isRecord, KnownCaipNamespace } from '@nembra/primitives';
import { readPath, recordAt, recordsOf, type StepContext, type Stored } from './defineMigration';

type Assets = Stored & { assetsInfo: Stored; customAssets: Record<string, unknown> };
type AssetInfo = {
  type: string;
  symbol: string;
  name: string;
  decimals: number;
  image?: string;
  aggregators?: string[];
};

/**
 * The tokens of all former controllers become known assets, and those of the accounts that have any become their own.
 * Balances and prices come anew. The former lists stay where they are.
 */
export function consolidateAssets({ bg }: StepContext): void {
  const assets = ensureAssetsController(bg);
  const addressToId = buildAddressToIdMap(bg);
  const relevant = collectRelevantAccountIds(bg, addressToId);
  migrateEvmTokens(bg, assets, addressToId, relevant);
  migrateNonEvmAssets(bg, assets, relevant);
  cleanupCustomAssets(assets);
}

export function ensureAssetsController(bg: Stored): Assets {
  const defaults = getDefaultAssetsControllerState();
  const assets: Stored = isRecord(bg.AssetsController) ? bg.AssetsController : { ...defaults };
  bg.AssetsController = assets;
  for (const field of ['assetsInfo', 'assetsBalance', 'assetsPrice', 'customAssets', 'assetPreferences']) {
    if (!isRecord(assets[field])) assets[field] = {};
  }
  if (typeof assets.selectedCurrency !== 'string') assets.selectedCurrency = defaults.selectedCurrency;
  return assets as Assets;
}

export function buildAddressToIdMap(bg: Stored): Record<string, string> {
  return Object.fromEntries(
    recordsOf(readPath(bg, ['AccountsController', 'internalAccounts', 'accounts']))
      .filter(([, { address }]) => typeof address === 'string' && address !== '')
      .map(([id, { address }]) => [String(address).toLowerCase(), id]),
  );
}

/** The selected account, and all that have a token. */
export function collectRelevantAccountIds(bg: Stored, addressToId: Record<string, string>): Set<string> {
  const selected = readPath(bg, ['AccountsController', 'internalAccounts', 'selectedAccount']);
  const holders = listEvmTokens(bg).flatMap(({ address }) => addressToId[address.toLowerCase()] ?? []);
  const others = listNonEvmAssets(bg).map(({ accountId }) => accountId);
  return new Set([...(typeof selected === 'string' && selected !== '' ? [selected] : []), ...holders, ...others]);
}

export function buildEvmAssetInfo({ symbol, name, decimals, image, aggregators }: Stored): AssetInfo {
  const ownSymbol = typeof symbol === 'string' ? symbol : '';
  const listedBy = Array.isArray(aggregators) ? aggregators.filter((entry) => typeof entry === 'string') : [];
  return {
    type: 'erc20',
    symbol: ownSymbol,
    name: typeof name === 'string' && name !== '' ? name : ownSymbol,
    decimals: typeof decimals === 'number' ? decimals : 0,
    ...(typeof image === 'string' && image !== '' && { image }),
    ...(listedBy.length > 0 && { aggregators: listedBy }),
  };
}

export function buildNonEvmAssetInfo(assetId: string, metadata: unknown): AssetInfo {
  const type = assetTypeFromCaip19(assetId);
  if (!isRecord(metadata) || metadata.fungible !== true) return { type, symbol: '', name: '', decimals: 0 };
  const { symbol, name, iconUrl, units } = metadata;
  const unit = Array.isArray(units) && isRecord(units[0]) ? units[0] : {};
  return {
    type,
    symbol: [symbol, unit.symbol].find((text) => typeof text === 'string') ?? '',
    name: typeof name === 'string' ? name : '',
    decimals: typeof unit.decimals === 'number' ? unit.decimals : 0,
    ...(typeof iconUrl === 'string' && iconUrl !== '' && { image: iconUrl }),
  };
}

export function migrateEvmTokens(
  bg: Stored,
  assets: Assets,
  addressToId: Record<string, string>,
  relevant: ReadonlySet<string>,
): void {
  for (const { address, assetId, token } of listEvmTokens(bg)) {
    writeAssetInfoIfAbsent(assets, assetId, buildEvmAssetInfo(token));
    const accountId = addressToId[address.toLowerCase()];
    if (accountId && relevant.has(accountId)) addCustomAsset(assets, accountId, assetId);
  }
}

export function migrateNonEvmAssets(bg: Stored, assets: Assets, relevant: ReadonlySet<string>): void {
  const metadata = recordAt(bg, 'MultichainAssetsController', 'assetsMetadata') ?? {};
  for (const { accountId, assetId } of listNonEvmAssets(bg)) {
    writeAssetInfoIfAbsent(assets, assetId, buildNonEvmAssetInfo(assetId, metadata[assetId]));
    if (relevant.has(accountId)) addCustomAsset(assets, accountId, assetId);
  }
}

export function buildErc20AssetId(chainId: string, address: string): string | null {
  const assetId = isHex(chainId) ? formatAddressToAssetId(address, chainId) : undefined;
  return assetId?.includes('/erc20:') ? assetId : null;
}

export function isNativeAssetId(assetId: string): boolean {
  return assetId.includes('/slip44:');
}

/** Beside the coins, the other chains have only tokens. */
export function assetTypeFromCaip19(assetId: string): string {
  if (isNativeAssetId(assetId)) return 'native';
  return assetId.startsWith(`${KnownCaipNamespace.Eip155}:`) ? 'erc20' : 'token';
}

export function writeAssetInfoIfAbsent({ assetsInfo }: Assets, assetId: string, info: AssetInfo): void {
  assetsInfo[assetId] ??= info;
}

export function addCustomAsset({ customAssets }: Assets, accountId: string, assetId: string): void {
  const present = customAssets[accountId];
  customAssets[accountId] = [...new Set([...(Array.isArray(present) ? present : []), assetId])];
}

/** An account without assets of its own has no list. */
export function cleanupCustomAssets({ customAssets }: Assets): void {
  for (const [accountId, list] of Object.entries(customAssets)) {
    if (!Array.isArray(list) || list.length === 0) delete customAssets[accountId];
  }
}

type ListedToken = { address: string; assetId: string; token: Stored };

function listEvmTokens(bg: Stored): ListedToken[] {
  return recordsOf(recordAt(bg, 'TokensController')?.allTokens).flatMap(([chainId, byAddress]) =>
    Object.entries(byAddress).flatMap(([address, list]) =>
      (Array.isArray(list) ? list : []).flatMap((token: unknown) => {
        if (!isRecord(token) || token.isERC721 === true || typeof token.address !== 'string') return [];
        const assetId = buildErc20AssetId(chainId, token.address);
        return assetId ? { address, assetId, token } : [];
      }),
    ),
  );
}

function listNonEvmAssets(bg: Stored): { accountId: string; assetId: string }[] {
  const byAccount = recordAt(bg, 'MultichainAssetsController', 'accountsAssets') ?? {};
  return Object.entries(byAccount).flatMap(([accountId, list]) =>
    (Array.isArray(list) ? list : [])
      .filter((assetId) => typeof assetId === 'string' && assetId !== '' && !isNativeAssetId(assetId))
      .map((assetId) => ({ accountId, assetId })),
  );
}
