/*
 * Fills the assets controller from the token lists of the older controllers and later corrects
 * that result. Both entry points first get a well-formed `assets` object that is already part of
 * `bg`, so later writes to it land in the stored state. `listEvmTokens` and `listNonEvmAssets`
 * flatten the old lists into asset ids; metadata then goes to `assetsInfo` by asset id, and
 * ownership to `customAssets` by account id. The correction compares with the old lists again, so
 * these must still be stored when it runs.
 */
import { canComeUnasked, getDefaultAssetsControllerState } from '@nembra/assets-controller';
import { type CaipAssetType, formatAddressToAssetId, isHex, isRecord, KnownCaipNamespace } from '@nembra/primitives';
import { readPath, recordAt, recordsOf, type StepContext, type Stored } from './defineMigration';

type Assets = Stored & Record<'assetsInfo' | 'assetsBalance' | 'customAssets' | 'assetPreferences', Stored>;
type AssetInfo = {
  type: string;
  symbol: string;
  name: string;
  decimals: number;
  image?: string;
  aggregators?: string[];
};

/**
 * Moves the tokens of all former controllers into the assets controller. Balances and prices are loaded again. The
 * former lists stay in place.
 */
export function consolidateAssets({ bg }: StepContext): void {
  const assets = ensureAssetsController(bg);
  const addressToId = buildAddressToIdMap(bg);
  const relevant = collectRelevantAccountIds(bg, addressToId);
  migrateEvmTokens(bg, assets, addressToId, relevant);
  migrateNonEvmAssets(bg, assets, relevant);
  cleanupCustomAssets(assets);
}

/**
 * Corrects the result of `consolidateAssets`. That had shown hidden tokens again, and guessed that the user had added
 * a token or that a token has no decimals.
 */
export function correctAssets({ bg }: StepContext): void {
  const assets = ensureAssetsController(bg);
  // Runs before the received assets are disowned: a token that an account still lists at this
  // point stays visible. In the other order, its list entry could be gone and the token would be
  // hidden for all.
  hideIgnoredAssets(bg, assets);
  disownReceivedAssets(bg, assets);
  forgetGuessedDecimals(bg, assets);
}

/**
 * Returns the object stored in `bg`, not a copy, with the fields that `Assets` promises made into
 * records. Usable fields keep their content, so a second call changes nothing.
 */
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

/**
 * Keys are lower-cased, so look up with a lower-cased address. If two accounts share an address,
 * the later one wins.
 */
export function buildAddressToIdMap(bg: Stored): Record<string, string> {
  return Object.fromEntries(
    recordsOf(readPath(bg, ['AccountsController', 'internalAccounts', 'accounts']))
      .filter(([, { address }]) => typeof address === 'string' && address !== '')
      .map(([id, { address }]) => [String(address).toLowerCase(), id]),
  );
}

/** The ids of the selected account and of all accounts with tokens. */
export function collectRelevantAccountIds(bg: Stored, addressToId: Record<string, string>): Set<string> {
  const selected = readPath(bg, ['AccountsController', 'internalAccounts', 'selectedAccount']);
  const holders = listEvmTokens(bg).flatMap(({ address }) => addressToId[address.toLowerCase()] ?? []);
  const others = listNonEvmAssets(bg).map(({ accountId }) => accountId);
  return new Set([...(typeof selected === 'string' && selected !== '' ? [selected] : []), ...holders, ...others]);
}

/**
 * Decimals that are not a number become 0, which `forgetGuessedDecimals` later looks for. An empty
 * or missing name falls back to the symbol: symbol 'ABC' without a name gives the name 'ABC'.
 */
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
  // Metadata that is missing or not fungible still gives a complete record, with empty texts and 0
  // decimals.
  if (!isRecord(metadata) || metadata.fungible !== true) return { type, symbol: '', name: '', decimals: 0 };
  const { symbol, name, iconUrl } = metadata;
  const unit = getUnit(metadata);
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
    // Written even if no account has the address; just the list entry below needs one.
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

/** Hides formerly hidden tokens, unless another account lists them: a token is now hidden for all accounts at once. */
function hideIgnoredAssets(bg: Stored, { assetPreferences, customAssets }: Assets): void {
  const listed = new Set(Object.values(customAssets).flat());
  const ignoredTokens = recordsOf(recordAt(bg, 'TokensController')?.allIgnoredTokens).flatMap(([chainId, byAddress]) =>
    Object.values(byAddress)
      .flatMap(listTexts)
      .flatMap((address) => buildErc20AssetId(chainId, address) ?? []),
  );
  const ignoredAssets = recordAt(bg, 'MultichainAssetsController', 'allIgnoredAssets') ?? {};
  for (const assetId of [...ignoredTokens, ...Object.values(ignoredAssets).flatMap(listTexts)]) {
    if (!listed.has(assetId)) assetPreferences[assetId] = { ...recordAt(assetPreferences, assetId), hidden: true };
  }
}

/**
 * Removes received assets from the list of manually added ones: anyone can send a token, and added tokens are
 * trusted. Assets still held are detected again.
 */
function disownReceivedAssets(bg: Stored, assets: Assets): void {
  const received = recordAt(bg, 'MultichainAssetsController', 'accountsAssets') ?? {};
  for (const [accountId, list] of Object.entries(assets.customAssets)) {
    // Compares within one account: what another account received stays in this list.
    const sent = new Set<unknown>(listTexts(received[accountId]).filter((id) => canComeUnasked(id as CaipAssetType)));
    if (Array.isArray(list)) assets.customAssets[accountId] = list.filter((assetId) => !sent.has(assetId));
  }
  // The filter above can leave an empty list, which must not stay behind.
  cleanupCustomAssets(assets);
}

/** Removes metadata with guessed decimals, so that it is loaded again, and the balances computed with them. */
function forgetGuessedDecimals(bg: Stored, { assetsInfo, assetsBalance }: Assets): void {
  const metadata = recordAt(bg, 'MultichainAssetsController', 'assetsMetadata') ?? {};
  // The old lists tell a real 0 from a guessed one: a token stored there with the number 0 is not
  // collected here.
  const untold = [
    ...listEvmTokens(bg).filter(({ token }) => typeof token.decimals !== 'number'),
    ...listNonEvmAssets(bg).filter(({ assetId }) => typeof getUnit(metadata[assetId]).decimals !== 'number'),
  ];
  for (const { assetId } of untold) {
    // Just 0 can be the guess, so metadata with 6 decimals stays. An asset listed by two accounts
    // is gone at its second turn and is skipped here too.
    if (recordAt(assetsInfo, assetId)?.decimals !== 0) continue;
    delete assetsInfo[assetId];
    for (const [, balances] of recordsOf(assetsBalance)) delete balances[assetId];
  }
}

/**
 * Gives null for a chain id that is not hex, and for an id of another kind, such as a coin with
 * '/slip44:'. Callers skip such tokens.
 */
export function buildErc20AssetId(chainId: string, address: string): string | null {
  const assetId = isHex(chainId) ? formatAddressToAssetId(address, chainId) : undefined;
  return assetId?.includes('/erc20:') ? assetId : null;
}

export function isNativeAssetId(assetId: string): boolean {
  return assetId.includes('/slip44:');
}

/** The type of an asset, by its id. Non-EVM chains have only coins and tokens. */
export function assetTypeFromCaip19(assetId: string): string {
  // Tested first, since a coin such as 'eip155:1/slip44:60' also has the prefix of the next test.
  if (isNativeAssetId(assetId)) return 'native';
  return assetId.startsWith(`${KnownCaipNamespace.Eip155}:`) ? 'erc20' : 'token';
}

export function writeAssetInfoIfAbsent({ assetsInfo }: Assets, assetId: string, info: AssetInfo): void {
  // The first writer wins: metadata already present, or taken from an earlier account's list, is
  // not replaced.
  assetsInfo[assetId] ??= info;
}

export function addCustomAsset({ customAssets }: Assets, accountId: string, assetId: string): void {
  const present = customAssets[accountId];
  // The set keeps the order and drops duplicates, so adding an asset twice has no effect. A value
  // that is not a list is replaced.
  customAssets[accountId] = [...new Set([...(Array.isArray(present) ? present : []), assetId])];
}

/** Removes the empty lists of accounts without added assets. */
export function cleanupCustomAssets({ customAssets }: Assets): void {
  for (const [accountId, list] of Object.entries(customAssets)) {
    if (!Array.isArray(list) || list.length === 0) delete customAssets[accountId];
  }
}

/**
 * The first unit counts. Without one, the empty object lets callers read `decimals` or `symbol` as
 * undefined.
 */
function getUnit(metadata: unknown): Stored {
  const units = isRecord(metadata) ? metadata.units : undefined;
  return Array.isArray(units) && isRecord(units[0]) ? units[0] : {};
}

function listTexts(list: unknown): string[] {
  return Array.isArray(list) ? list.filter((entry) => typeof entry === 'string' && entry !== '') : [];
}

type ListedToken = { address: string; assetId: string; token: Stored };

/**
 * Walks from chain id to account address to token list, and gives one entry per account and token.
 * With '0x1' holding two accounts that list the same token, the result has two entries with one
 * `assetId`.
 */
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

/**
 * Native coins are left out here, so they reach neither the metadata nor the lists of added assets
 * by this way.
 */
function listNonEvmAssets(bg: Stored): { accountId: string; assetId: string }[] {
  const byAccount = recordAt(bg, 'MultichainAssetsController', 'accountsAssets') ?? {};
  return Object.entries(byAccount).flatMap(([accountId, list]) =>
    listTexts(list)
      .filter((assetId) => !isNativeAssetId(assetId))
      .map((assetId) => ({ accountId, assetId })),
  );
}
