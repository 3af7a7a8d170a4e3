import { buildSettings } from '~/platform/build-settings';

/** Logos that vanish on a dark ground. */
export const ASSETS_REQUIRING_LIGHT_BG: ReadonlySet<string> = new Set(
  'ETH XRP FARTCOIN ADA WLD NEAR ONDO XLM RESOLV CFX DYM USUAL BIGTIME GALA AR UNI ETHFI'.split(' '),
);
/** Logos that vanish on a light ground. */
export const ASSETS_REQUIRING_DARK_BG: ReadonlySet<string> = new Set('S RESOLV IO USUAL SOPH SAGA XPL'.split(' '));
/** Markets of a thousand coins, which have the logo of the coin. */
export const K_PREFIX_ASSETS: ReadonlySet<string> = new Set('KBONK KPEPE KSHIB KFLOKI KNEIRO KLUNC'.split(' '));

/** The exchange's own logo of a market's asset. */
export function getAssetIconUrl(symbol: string, kPrefixAssets?: ReadonlySet<string>): string {
  return getAssetIconUrls(symbol, kPrefixAssets)?.fallback ?? '';
}

/** Where the logo of a market's asset is, and where else. Symbols of other DEXs name theirs: "xyz:TSLA". */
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
