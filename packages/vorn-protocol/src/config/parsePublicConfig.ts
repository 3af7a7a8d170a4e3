/*
 * Turns the untyped public configuration into the typed object that the commerce parsers and the
 * pricing functions work from. Fields are read one by one with shared readers, while payment
 * assets, team tiers and the private points scope go to parsers of their own. The first invalid
 * field throws, so a caller gets a whole configuration or none. Symbols, modes and the hex chain
 * id are brought to one spelling here, which later lookups rely on.
 */
import { type Hex, toHex, withoutUndefined } from '@nembra/primitives';
import { parseVornPrivatePointsScope } from '../earning/privatePointsScope';
import {
  fieldsOf,
  readOptional,
  requireVornAddress,
  requireVornBasisPoints,
  requireVornBoolean,
  requireVornBusinessEpoch,
  requireVornChainId,
  requireVornDecimals,
  requireVornHash,
  requireVornObject,
  requireVornPrice,
  requireVornRawAmount,
  requireVornString,
  requireVornWholeNumber,
  type VornFieldReader,
} from '../fields';
import { invalidVornField, VornApiError } from '../VornApiError';
import { parsePaymentAssets, parsePaymentModes, parsePaymentRoutes } from './payment';
import { parseVornTeamTierList } from './teamRules';
import type { VornPublicConfig } from './types';

const LABEL = 'public configuration';
/**
 * Keys are compared with this list after trimming and conversion to upper case, so its entries
 * must be in upper case.
 */
const PRICED_SYMBOLS = ['VORN', 'USDT', 'WLD', 'ZELK'];

/** Throws when any part of the response is invalid. */
export function parsePublicConfig(answer: unknown): VornPublicConfig {
  const { data, required, optional } = fieldsOf(answer, LABEL);
  // Read ahead of the other fields because the check of `chainHex` needs it.
  const chainId = required('chainId', requireVornChainId);
  // Absent optional fields lose their keys, but `teamRules` is present even if the answer has
  // none. The payment mode is only put in upper case, not limited to the known modes as
  // `paymentModes` is. The private points fields are spread last and would replace fields of the
  // same name.
  return withoutUndefined({
    chainId,
    chainHex: required('chainHex', hexOf(chainId)),
    network: required('network', requireVornString),
    networkProfile: required('networkProfile', requireVornString),
    environment: required('environment', requireVornString),
    vornToken: required('vornToken', requireVornAddress),
    vornDecimals: required('vornDecimals', requireVornDecimals),
    vornCodeHash: required('vornCodeHash', requireVornHash),
    vornPriceUsdt: optional('vornPriceUsdt', requireVornPrice),
    usdtToken: required('usdtToken', requireVornAddress),
    usdtDecimals: required('usdtDecimals', requireVornDecimals),
    usdtCodeHash: optional('usdtCodeHash', requireVornHash),
    usdtCollectionAddress: optional('usdtCollectionAddress', requireVornAddress),
    stakingAddress: optional('stakingAddress', requireVornAddress),
    legacyStakingDisabled: optional('legacyStakingDisabled', requireVornBoolean),
    exchangeAddress: optional('exchangeAddress', requireVornAddress),
    paymentMode: optional('paymentMode', requireVornString)?.toUpperCase(),
    paymentAssets: parsePaymentAssets(data.paymentAssets),
    paymentSplitBps: optional('paymentSplitBps', requireVornBasisPoints),
    paymentQuoteVersion: optional('paymentQuoteVersion', requireVornString),
    paymentRoutes: parsePaymentRoutes(data.paymentRoutes),
    paymentModes: parsePaymentModes(data.paymentModes),
    marketPrices: parseVornMarketPrices(data.marketPrices),
    settings: required('settings', readSettings),
    teamRules: { teamTiers: parseVornTeamTierList(optional('teamRules', requireVornObject)?.teamTiers, 'teamTiers') },
    accountingMode: optional('accountingMode', readAccountingMode),
    pointDecimals: optional('pointDecimals', requireVornDecimals),
    dailyPoolVersion: optional('dailyPoolVersion', requireVornWholeNumber),
    dailyPoolAddress: optional('dailyPoolAddress', requireVornAddress),
    businessEpoch: optional('businessEpoch', requireVornBusinessEpoch),
    ...parseVornPrivatePointsScope(data),
  });
}

/** Skips symbols that the app does not price. */
export function parseVornMarketPrices(record: unknown): Record<string, string> | undefined {
  const given = readOptional(requireVornObject, record, `${LABEL} marketPrices`);
  // An absent record stays undefined, whereas a record with only unknown symbols gives an empty
  // object.
  if (!given) return undefined;
  const prices: Record<string, string> = {};
  for (const [key, value] of Object.entries(given)) {
    const symbol = key.trim().toUpperCase();
    // Skipping comes before the price is read, so an unknown symbol may have any value. It also
    // limits the `in` test below to the four listed names, none of which an object inherits.
    if (!PRICED_SYMBOLS.includes(symbol)) continue;
    // Different keys can become the same symbol: "vorn" and " VORN " both give VORN. Throwing
    // avoids letting the order of the keys decide the price.
    if (symbol in prices) throw new VornApiError(`Duplicate VORN ${LABEL} market price ${symbol}`);
    // Prices may arrive as numbers, so 0.5 is read as "0.5". The error names the key as it was
    // given.
    prices[symbol] = requireVornPrice(
      typeof value === 'number' ? String(value) : value,
      `${LABEL} market price ${key}`,
    );
  }
  return prices;
}

function readSettings(value: unknown, label: string): VornPublicConfig['settings'] {
  const { required, optional } = fieldsOf(value, label);
  // The four switches have no defaults, so a missing one makes the whole configuration invalid.
  // `limits` may be absent, but must hold `minOrderUsdt` when it is given.
  return withoutUndefined({
    ordersEnabled: required('ordersEnabled', requireVornBoolean),
    claimsEnabled: required('claimsEnabled', requireVornBoolean),
    redemptionsEnabled: required('redemptionsEnabled', requireVornBoolean),
    invitationRequired: required('invitationRequired', requireVornBoolean),
    limits: optional('limits', (limits, limitsLabel) => ({
      minOrderUsdt: fieldsOf(limits, limitsLabel).required('minOrderUsdt', requireVornRawAmount),
    })),
  });
}

function readAccountingMode(value: unknown, label: string): VornPublicConfig['accountingMode'] {
  // Matched exactly, unlike the payment mode: "v5" is refused.
  if (value !== 'V5' && value !== 'PRIVATE_POINTS') throw invalidVornField(label);
  return value;
}

// Transactions use the hex chain id and sessions the number, so both must name the same chain.
function hexOf(chainId: number): VornFieldReader<Hex> {
  return (value, label) => {
    // For chain 10, "0xA" becomes "0xa" and matches, while "0x1" throws.
    if (requireVornString(value, label).toLowerCase() !== toHex(chainId)) throw invalidVornField(label);
    // Returns the computed form instead of the given text, so later code sees one spelling.
    return toHex(chainId);
  };
}
