import * as v from 'valibot';
import { resemblesAddress } from './addresses';
import { getChainIdOfAsset } from './assetIds';
import {
  cleanLabel,
  isDecimalAmount,
  isPrice,
  isSafeChainId,
  isTimeMs,
  isValidDecimals,
  MAX_UINT256,
  readAmount,
} from './bounds';
import { type CaipAssetType, type CaipChainId, isCaipAssetType, isCaipChainId, KnownCaipNamespace } from './caip';
import { type Hex, isHex } from './hex';

/** An optional field: an invalid value becomes undefined. */
export const detail = <Value>(schema: v.GenericSchema<unknown, Value>) => v.fallback(v.optional(schema), undefined);

/** A list without its invalid entries: one malformed token must not hide all others. */
export const usableEntries = <Entry>(schema: v.GenericSchema<unknown, Entry>) =>
  v.pipe(
    v.array(detail(schema)),
    v.transform((entries) => entries.filter((entry): entry is Entry => entry !== undefined)),
  );

export const TimeMsSchema = v.custom<number>(isTimeMs);
/** A nonce, a block number or a count. */
export const CountSchema = v.custom<number>((value) => Number.isSafeInteger(value) && Number(value) >= 0);

/** An amount in smallest units, as a decimal string. */
export const AmountSchema = v.custom<string>((value) => readAmount(value) !== undefined && /^\d+$/.test(`${value}`));
/** An amount in smallest units, as a hex string from a node. */
export const QuantitySchema = v.custom<Hex>((value) => isHex(value) && readAmount(value) !== undefined);
/** An amount in whole units, as a decimal string. */
export const DecimalAmountSchema = v.custom<string>(isDecimalAmount);
export const DecimalsSchema = v.custom<number>(isValidDecimals);

export const PriceSchema = v.custom<number>(isPrice);
/** A number that is only shown, such as a supply or a change in percent. It may be negative. */
export const FigureSchema = v.custom<number>((value) => typeof value === 'number' && Math.abs(value) <= MAX_UINT256);

export const ChainNumberSchema = v.custom<number>((value) => typeof value === 'number' && isSafeChainId(value));
export const HexChainIdSchema = v.custom<Hex>((value) => isHex(value) && isSafeChainId(value));
export const CaipChainIdSchema = v.custom<CaipChainId>((value) => isCaipChainId(value) && isPossibleChain(value));
export const AssetIdSchema = v.custom<CaipAssetType>(
  (value) => isCaipAssetType(value) && isPossibleChain(getChainIdOfAsset(value)),
);

export const AddressSchema = v.custom<Hex>((value) => typeof value === 'string' && resemblesAddress(value));
/** A cleaned name or symbol. One without visible characters is refused. */
export const LabelSchema = v.pipe(
  v.string(),
  v.transform((text) => cleanLabel(text)),
  v.nonEmpty(),
);

function isPossibleChain(chainId: CaipChainId): boolean {
  const [namespace, reference] = chainId.split(':');
  return namespace !== KnownCaipNamespace.Eip155 || isSafeChainId(reference);
}
