import { assetIdsMatch, type BridgeAsset, type BridgeToken } from '@nembra/bridge-controller';
import {
  type CaipAssetType,
  CHAIN_IDS,
  formatAddressToAssetId,
  formatChainIdToCaip,
  formatChainIdToHex,
  getNativeAssetForChainId,
  isCaipAssetType,
  isNativeAddress,
  isNonEvmChainId,
  NATIVE_ASSETS,
  normalizeAssetId,
  parseCaipAssetType,
  SolScope,
  TrxScope,
  toChecksumAddress,
  XlmScope,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { vornTokenLogos } from '~/images/vorn';
import { getTrendingTokenImageUrl } from '~/util/assets';

export const ARC_HEX_CHAIN_ID = '0x13b2';
export const ARC_CAIP_CHAIN_ID = 'eip155:5042';
export const ARC_USDC_ERC20_ADDRESS = '0x3600000000000000000000000000000000000000';
export const ARC_USDC_BRIDGE_TOKEN: BridgeToken = {
  symbol: 'USDC',
  name: 'USDC',
  address: ARC_USDC_ERC20_ADDRESS,
  chainId: ARC_HEX_CHAIN_ID,
  decimals: 6,
};
export const ARC_NATIVE_ASSET_ID: CaipAssetType = `${ARC_CAIP_CHAIN_ID}/slip44:5042`;
/** The id that older versions have stored. */
export const ARC_NATIVE_ASSET_ID_LEGACY: CaipAssetType = `${ARC_CAIP_CHAIN_ID}/slip44:60`;

/** The address of a token outside the EVM is its asset id. */
const dollar = (
  chainId: string,
  symbol: 'USDC' | 'USDT',
  address: string,
  decimals = 6,
  name = symbol === 'USDC' ? 'USD Coin' : 'Tether USD',
): BridgeToken => ({ chainId, address, symbol, name, decimals });

/** The most traded US dollar token of each chain. */
const CHAIN_DOLLARS: Readonly<Record<string, BridgeToken>> = Object.fromEntries(
  [
    dollar(CHAIN_IDS.MAINNET, 'USDC', '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48'),
    dollar(CHAIN_IDS.ARBITRUM, 'USDC', '0xaf88d065e77c8cC2239327C5EDb3A432268e5831'),
    dollar(CHAIN_IDS.BASE, 'USDC', '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913'),
    dollar(CHAIN_IDS.OPTIMISM, 'USDC', '0x0b2C639c533813f4Aa9D7837CAf62653d097Ff85'),
    dollar(CHAIN_IDS.POLYGON, 'USDC', '0x3c499c542cEF5E3811e1192ce70d8cC03d5c3359'),
    dollar(CHAIN_IDS.AVAXCCHAIN, 'USDC', '0xB97EF9Ef8734C71904D8002F8b6Bc66Dd9c48a6E'),
    dollar(CHAIN_IDS.TIVRA_MAINNET, 'USDC', '0x176211869cA2b568f2A7D4EE941E073a821EE1ff'),
    dollar(CHAIN_IDS.BSC, 'USDT', '0x55d398326f99059fF775485246999027B3197955', 18),
    dollar(SolScope.Mainnet, 'USDC', `${SolScope.Mainnet}/token:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v`),
    dollar(TrxScope.Mainnet, 'USDT', `${TrxScope.Mainnet}/trc20:TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t`),
    dollar(
      XlmScope.Pubnet,
      'USDC',
      `${XlmScope.Pubnet}/asset:USDC-GA5ZSEJYB37JRC5AVCIA5MOP4RHTM335X2KGX3IHOJAPP5RE34K4KZVN`,
      7,
    ),
  ].map((token) => [token.chainId, token]),
);

/** Default destination tokens by chain and source token; "*" stands for any source. */
export const DefaultSwapDestTokens: Readonly<Record<string, Readonly<Record<string, BridgeToken>>>> =
  Object.fromEntries(
    Object.entries(CHAIN_DOLLARS).map(([chainId, token]) => [
      chainId,
      { '*': token, [token.address]: getNativeSourceToken(chainId) },
    ]),
  );

/** Native coins that have a default pair, by asset id. */
export const Bip44TokensForDefaultPairs: Readonly<Record<string, BridgeToken>> = Object.fromEntries(
  Object.entries(NATIVE_ASSETS)
    .filter(([chainId]) => isNonEvmChainId(chainId) || Object.hasOwn(CHAIN_DOLLARS, formatChainIdToHex(chainId)))
    .map(([chainId, { assetId }]) => [assetId, getNativeSourceToken(chainId)]),
);

/** The token that is most often traded against each chain's native coin. */
export const BRIDGE_CHAINID_COMMON_TOKEN_PAIR: Readonly<Record<string, BridgeToken>> = Object.fromEntries(
  Object.entries(CHAIN_DOLLARS).map(([chainId, token]) => [formatChainIdToCaip(chainId), token]),
);

/** Undefined if the chain's native coin is unknown. */
export function findNativeSourceToken(chainId: string): BridgeToken | undefined {
  try {
    return getNativeSourceToken(chainId);
  } catch {
    return undefined;
  }
}

/** Throws if the chain's native coin is unknown. */
export function getNativeSourceToken(chainId: string): BridgeToken {
  const { assetId, symbol, name, decimals } = getNativeAssetForChainId(chainId);
  const isNonEvm = isNonEvmChainId(chainId);
  return {
    address: isNonEvm ? assetId : ZERO_ADDRESS,
    chainId: isNonEvm ? formatChainIdToCaip(chainId) : formatChainIdToHex(chainId),
    assetId,
    symbol,
    name,
    decimals,
    image: getTrendingTokenImageUrl(assetId),
  };
}

export function getSwapDestToken(chainId: string, sourceAddress?: string): BridgeToken | undefined {
  const tokens = DefaultSwapDestTokens[chainId];
  if (!tokens || sourceAddress === undefined) return tokens?.['*'];
  return Object.entries(tokens).find(
    ([address]) => address !== '*' && address.toLowerCase() === sourceAddress.toLowerCase(),
  )?.[1];
}

export const getDefaultDestToken = (chainId: string): BridgeToken | undefined => getSwapDestToken(chainId);

/** Whether a token is the ERC-20 form of USDC on Arc, whose native coin is also USDC. */
export const isArcTokenUSDC = ({ address, chainId }: Pick<BridgeToken, 'address' | 'chainId'>): boolean =>
  (chainId === ARC_HEX_CHAIN_ID || chainId === ARC_CAIP_CHAIN_ID) && address === ARC_USDC_ERC20_ADDRESS;

export const isStockRwaBridgeToken = (token: Pick<BridgeToken, 'rwaData'> | undefined, isEnabled: boolean): boolean =>
  isEnabled && token?.rwaData?.instrumentType === 'stock';

export const normalizeEvmAssetId = (assetId: string): string => normalizeAssetId(assetId);

/** The token address that the swap screens use. All forms of a native coin's address become one. */
export function normalizeTokenAddress(address: string, chainId: string): string {
  if (isNonEvmChainId(chainId)) return formatAddressToAssetId(address, chainId) ?? address;
  const native = NATIVE_ASSETS[formatChainIdToCaip(chainId)]?.assetId;
  const isNative =
    isNativeAddress(address) || (native !== undefined && formatAddressToAssetId(address, chainId) === native);
  return isNative ? ZERO_ADDRESS : address;
}

export function getAssetIdOfBridgeToken({ assetId, address, chainId }: BridgeToken): CaipAssetType | undefined {
  return assetId ?? formatAddressToAssetId(address, chainId);
}

export function isSameBridgeToken(left: BridgeToken | undefined, right: BridgeToken | undefined): boolean {
  return !!left && !!right && assetIdsMatch(getAssetIdOfBridgeToken(left), getAssetIdOfBridgeToken(right));
}

/** The token's address as its own chain writes it. The `address` of a token outside the EVM is its asset id. */
export const getPlainAddress = ({ address }: BridgeToken): string =>
  isCaipAssetType(address) ? parseCaipAssetType(address).assetReference : address;

/** Whether a token matches a search, by a part of its symbol or name, or by its full address. */
export function tokenMatchesQuery(token: BridgeToken, query: string): boolean {
  const { symbol, name = '' } = token;
  const sought = query.trim().toLowerCase();
  const isNamed = [symbol, name].some((text) => text.toLowerCase().includes(sought));
  return isNamed || getPlainAddress(token).toLowerCase() === sought;
}

type ApiToken = Pick<BridgeAsset, 'symbol' | 'name' | 'decimals'> &
  Partial<Pick<BridgeAsset, 'assetId' | 'address' | 'chainId'>> & {
    iconUrl?: string | null;
    rwaData?: BridgeToken['rwaData'];
    securityData?: BridgeToken['securityData'];
  };

/** Throws for a record without an asset id. */
export function convertApiTokenToBridgeToken(token: ApiToken, imageUrl?: string): BridgeToken {
  const assetId = token.assetId ?? formatAddressToAssetId(token.address ?? '', token.chainId);
  if (!assetId || !isCaipAssetType(assetId)) throw new Error('The token has no asset id');
  const { assetNamespace, assetReference, chainId } = parseCaipAssetType(assetId);
  const isNonEvm = isNonEvmChainId(chainId);
  // Only an EVM address has a checksum. For any other one `toChecksumAddress` throws.
  const getEvmAddress = () => (assetNamespace === 'slip44' ? ZERO_ADDRESS : toChecksumAddress(assetReference));
  return {
    address: isNonEvm ? assetId : getEvmAddress(),
    chainId: isNonEvm ? chainId : formatChainIdToHex(chainId),
    assetId,
    symbol: token.symbol,
    name: token.name,
    decimals: token.decimals,
    image: imageUrl ?? token.iconUrl ?? getTrendingTokenImageUrl(assetId),
    rwaData: token.rwaData,
    securityData: token.securityData,
  };
}

export const convertAPITokensToBridgeTokens = (tokens: readonly ApiToken[]): BridgeToken[] =>
  tokens.map((token) => convertApiTokenToBridgeToken(token));

/** The URL of an asset's picture; undefined if the address or chain is invalid. */
export function getAssetImageUrl(address: string, chainId: string): string | undefined {
  const assetId = formatAddressToAssetId(address, chainId);
  return assetId && getTrendingTokenImageUrl(assetId);
}

export const getTokenIconUrl = (assetId: string, _isNonEvm?: boolean): string => getTrendingTokenImageUrl(assetId);

/** The bundled logo for a symbol, else the picture at `iconUrl`. */
export function getTokenImageSource(symbol: string | undefined, iconUrl?: string): { uri: string } | undefined {
  const uri = vornTokenLogos.get(symbol?.trim().toUpperCase() ?? '') ?? iconUrl;
  return uri ? { uri } : undefined;
}

/** Normalises the asset id of a stablecoin of a batch sale, for comparisons. */
export function formatBatchSellStablecoinAssetId(assetId: string): CaipAssetType | undefined {
  if (!isCaipAssetType(assetId)) return undefined;
  const { assetNamespace, assetReference, chainId } = parseCaipAssetType(assetId);
  const isEvmToken = assetNamespace === 'erc20' && chainId.startsWith('eip155:');
  return isEvmToken ? formatAddressToAssetId(assetReference, chainId) : (formatAddressToAssetId(assetId) ?? assetId);
}

/** Details of common tokens that need no request. */
export const BridgeTokenMetadata: Readonly<Record<string, BridgeToken>> = Object.fromEntries(
  [...Object.values(CHAIN_DOLLARS), ARC_USDC_BRIDGE_TOKEN].map((token) => [
    formatAddressToAssetId(token.address, token.chainId) as string,
    token,
  ]),
);

export function getBridgeTokenMetadata(assetId: string): BridgeToken | undefined {
  const sought = formatBatchSellStablecoinAssetId(assetId);
  const found = Object.entries(BridgeTokenMetadata).find(([known]) =>
    assetIdsMatch(formatBatchSellStablecoinAssetId(known), sought),
  );
  if (!found || !sought) return undefined;
  const { assetNamespace, assetReference } = parseCaipAssetType(sought);
  return assetNamespace === 'erc20' ? { ...found[1], address: assetReference } : found[1];
}
