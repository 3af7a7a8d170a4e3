/*
 * Parses the payment part of the public configuration: assets, routes and modes. A route parses
 * its own assets with the same function as the top-level list and must then hold exactly the pair
 * that its mode names. An absent list stays undefined in all three parsers, which differs from an
 * empty list.
 */
import { withoutUndefined } from '@nembra/primitives';
import {
  readOptional,
  requireVornAddress,
  requireVornBasisPoints,
  requireVornBoolean,
  requireVornDecimals,
  requireVornHash,
  requireVornLabel,
  requireVornList,
  requireVornObject,
  requireVornString,
} from '../fields';
import { invalidVornField, VornApiError } from '../VornApiError';
import type { VornPaymentAsset, VornPaymentMode, VornPaymentRoute } from './types';

/**
 * The assets that a route of each mode must have, in upper case to match the converted ids.
 */
const ASSETS_BY_MODE: Record<VornPaymentMode, string[]> = { WLD_ZELK: ['WLD', 'ZELK'], WLD_VORN: ['WLD', 'VORN'] };

export function parsePaymentAssets(list: unknown): VornPaymentAsset[] | undefined {
  // Belongs to a single call, so two routes may both list WLD, but one list may not.
  const seen = new Set<string>();
  return readOptional(requireVornList, list, 'public configuration paymentAssets')?.map((entry, position) => {
    const label = `public configuration paymentAssets ${position}`;
    const data = requireVornObject(entry, label);
    const assetId = requireVornString(data.assetId, `${label} assetId`);
    // Ids are compared in upper case but returned as given, so "wld" and "WLD" in one list are
    // duplicates.
    if (seen.has(assetId.toUpperCase())) throw new VornApiError('Duplicate VORN payment asset');
    seen.add(assetId.toUpperCase());
    // An absent flag stays absent. The price lookup skips an asset only when this is explicitly
    // false.
    const enabled = readOptional(requireVornBoolean, data.enabled, 'payment asset enabled flag');
    const testOnly = readOptional(requireVornBoolean, data.testOnly, 'payment asset testOnly flag');
    return withoutUndefined({
      assetId,
      symbol: requireVornLabel(data.symbol, 'payment asset symbol'),
      tokenAddress: requireVornAddress(data.tokenAddress, 'payment asset tokenAddress'),
      decimals: requireVornDecimals(data.decimals, 'payment asset decimals'),
      priceUsdtRaw: requireVornString(data.priceUsdtRaw, 'payment asset priceUsdtRaw'),
      priceSource: readOptional(requireVornString, data.priceSource, 'payment asset priceSource'),
      collectionAddress: requireVornAddress(data.collectionAddress, 'payment asset collectionAddress'),
      codeHash: readOptional(requireVornHash, data.codeHash, `payment asset ${assetId} codeHash`),
      enabled,
      testOnly,
    });
  });
}

export function parsePaymentRoutes(list: unknown): VornPaymentRoute[] | undefined {
  const seen = new Set<VornPaymentMode>();
  return readOptional(requireVornList, list, 'public configuration paymentRoutes')?.map((entry) => {
    const data = requireVornObject(entry, 'payment route');
    const paymentMode = requirePaymentMode(data.paymentMode, 'payment route mode');
    // Throws because two routes of the same mode could differ in split or assets, and a lookup by
    // mode would silently take the first.
    if (seen.has(paymentMode)) throw new VornApiError('Duplicate VORN payment route mode');
    seen.add(paymentMode);
    // A missing list becomes an empty one, which then fails the length check below.
    const paymentAssets = parsePaymentAssets(data.paymentAssets) ?? [];
    const ids = paymentAssets.map(({ assetId }) => assetId.toUpperCase());
    // Since duplicates were refused above, a length of two with both required ids means exactly
    // that pair, in either order. For WLD_VORN, the length refuses WLD, VORN and ZELK together;
    // the id check refuses WLD with ZELK.
    if (ids.length !== 2 || !ASSETS_BY_MODE[paymentMode].every((id) => ids.includes(id))) {
      throw invalidVornField('payment route assets');
    }
    return {
      paymentMode,
      paymentAssets,
      paymentSplitBps: requireVornBasisPoints(data.paymentSplitBps, 'payment route split'),
      paymentQuoteVersion: requireVornString(data.paymentQuoteVersion, 'payment route paymentQuoteVersion'),
    };
  });
}

export function parsePaymentModes(list: unknown): VornPaymentMode[] | undefined {
  const label = 'public configuration paymentModes';
  const modes = readOptional(requireVornList, list, label)?.map((entry) => requirePaymentMode(entry, label));
  // Repeated modes carry no conflicting data, so they are merged instead of refused. The set keeps
  // the order of first appearance: "wld_vorn", "WLD_VORN", "WLD_ZELK" gives WLD_VORN, WLD_ZELK.
  return modes && [...new Set(modes)];
}

function requirePaymentMode(value: unknown, label: string): VornPaymentMode {
  const mode = requireVornString(value, label).toUpperCase();
  // The comparison also narrows the string to the mode type, so a new mode must be added here as
  // well as to the table of assets.
  if (mode !== 'WLD_ZELK' && mode !== 'WLD_VORN') throw invalidVornField(label);
  return mode;
}
