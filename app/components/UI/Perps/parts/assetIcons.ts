import { buildSettings } from '~/platform/build-settings';

/** Logos that are invisible on a dark background. */
export const ASSETS_REQUIRING_LIGHT_BG: ReadonlySet<string> = new Set(
  'ETH XRP FARTCOIN ADA WLD NEAR ONDO XLM RESOLV CFX DYM USUAL BIGTIME GALA AR UNI ETHFI'.split(' '),
);
/** Logos that are invisible on a light background. */
export const ASSETS_REQUIRING_DARK_BG: ReadonlySet<string> = new Set('S RESOLV IO USUAL SOPH SAGA XPL'.split(' '));
/** Markets that trade a thousand coins as one unit. They use the coin's logo. */
export const K_PREFIX_ASSETS: ReadonlySet<string> = new Set('KBONK KPEPE KSHIB KFLOKI KNEIRO KLUNC'.split(' '));

/** The exchange's logo of a market's asset. */
export function getAssetIconUrl(symbol: string, kPrefixAssets?: ReadonlySet<string>): string {
  return getAssetIconUrls(symbol, kPrefixAssets)?.fallback ?? '';
}

/** The addresses of a market's logo, with fallbacks. HIP-3 symbols name their DEX, as in "xyz:TSLA". */
export function getAssetIconUrls(
  symbol: string,
  kPrefixAssets?: ReadonlySet<string>,
): { primary: string; fallback: string } | undefined {
  if (!symbol) return undefined;
  const { perpsIconsUrl, perpsExchangeIconsUrl } = buildSettings;
  const [first = '', second] = symbol.split(':');
  if (second !== undefined) {
    const [dex, asset] = [first.toLowerCase(), second.toUpperCase()];
    return {
      primary: `${perpsIconsUrl}hip3:${dex}_${asset}.svg`,
      fallback: `${perpsExchangeIconsUrl}${dex}:${asset}.svg`,
    };
  }
  const upper = first.toUpperCase();
  const name = kPrefixAssets?.has(upper) ? upper.slice(1) : upper;
  return { primary: `${perpsIconsUrl}${name}.svg`, fallback: `${perpsExchangeIconsUrl}${name}.svg` };
}
