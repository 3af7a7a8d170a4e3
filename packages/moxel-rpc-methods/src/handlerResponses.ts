import { ComponentOrElementStruct } from '@nembra/moxel-content';
import { HandlerType } from '@nembra/moxel-utils';
import { AssetIdSchema, rpcErrors } from '@nembra/primitives';
import * as v from 'valibot';
import { describeIssue } from './validateParams';
import { DurationSchema } from './values';

/** The only severity of a Moxel's warning. It is part of the Moxel protocol: never change it. */
export const SeverityLevel = { Critical: 'critical' } as const;

export const OnTransactionSeverityResponseStruct = v.strictObject({
  severity: v.exactOptional(v.literal(SeverityLevel.Critical)),
});
const { severity } = OnTransactionSeverityResponseStruct.entries;

export const OnTransactionResponseStruct = v.nullable(
  v.union([
    v.strictObject({ content: ComponentOrElementStruct, severity }),
    v.strictObject({ id: v.string(), severity }),
  ]),
);
export const OnSignatureResponseStruct = OnTransactionResponseStruct;

export const OnHomePageResponseStruct = v.union([
  v.strictObject({ content: ComponentOrElementStruct }),
  v.strictObject({ id: v.string() }),
]);
export const OnSettingsPageResponseStruct = OnHomePageResponseStruct;

const filledListOf = <Schema extends v.GenericSchema>(schema: Schema) => v.pipe(v.array(schema), v.minLength(1));
export const OnNameLookupResponseStruct = v.nullable(
  v.union([
    v.strictObject({
      resolvedDomains: filledListOf(v.strictObject({ protocol: v.string(), resolvedDomain: v.string() })),
    }),
    v.strictObject({
      resolvedAddresses: filledListOf(
        v.strictObject({ protocol: v.string(), resolvedAddress: v.string(), domainName: v.string() }),
      ),
    }),
  ]),
);

const expirationTime = v.exactOptional(v.number());
export const AssetConversionStruct = v.strictObject({
  rate: v.string(),
  conversionTime: v.number(),
  expirationTime,
});
export const OnAssetsConversionResponseStruct = v.strictObject({
  conversionRates: v.record(AssetIdSchema, v.record(AssetIdSchema, v.nullable(AssetConversionStruct))),
});

export const HistoricalPriceStruct = v.pipe(
  v.record(v.union([v.literal('all'), DurationSchema]), v.array(v.strictTuple([v.number(), v.string()]))),
  v.check((intervals) => Object.keys(intervals).length > 0, 'no interval'),
);
export const OnAssetHistoricalPriceResponseStruct = v.strictObject({
  historicalPrice: v.nullable(
    v.strictObject({ intervals: HistoricalPriceStruct, updateTime: v.number(), expirationTime }),
  ),
});

export const FungibleAssetMetadataStruct = v.strictObject({
  fungible: v.literal(true),
  name: v.exactOptional(v.string()),
  symbol: v.exactOptional(v.string()),
  iconUrl: v.exactOptional(v.string()),
  units: filledListOf(
    v.strictObject({
      name: v.exactOptional(v.string()),
      symbol: v.exactOptional(v.string()),
      decimals: v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(255)),
    }),
  ),
});
export const OnAssetsLookupResponseStruct = v.strictObject({
  assets: v.record(AssetIdSchema, FungibleAssetMetadataStruct),
});

const figure = v.exactOptional(v.string());
export const FungibleAssetMarketDataStruct = v.strictObject({
  fungible: v.literal(true),
  marketCap: figure,
  totalVolume: figure,
  circulatingSupply: figure,
  allTimeHigh: figure,
  allTimeLow: figure,
  /** In percent, by ISO 8601 duration or "all". */
  pricePercentChange: v.exactOptional(v.record(v.union([v.literal('all'), DurationSchema]), v.number())),
});
export const OnAssetsMarketDataResponseStruct = v.strictObject({
  marketData: v.record(AssetIdSchema, v.record(AssetIdSchema, v.nullable(FungibleAssetMarketDataStruct))),
});

const responseStructs: Readonly<Partial<Record<HandlerType, v.GenericSchema>>> = {
  [HandlerType.OnTransaction]: OnTransactionResponseStruct,
  [HandlerType.OnSignature]: OnSignatureResponseStruct,
  [HandlerType.OnHomePage]: OnHomePageResponseStruct,
  [HandlerType.OnSettingsPage]: OnSettingsPageResponseStruct,
  [HandlerType.OnNameLookup]: OnNameLookupResponseStruct,
  [HandlerType.OnAssetsLookup]: OnAssetsLookupResponseStruct,
  [HandlerType.OnAssetsConversion]: OnAssetsConversionResponseStruct,
  [HandlerType.OnAssetHistoricalPrice]: OnAssetHistoricalPriceResponseStruct,
  [HandlerType.OnAssetsMarketData]: OnAssetsMarketDataResponseStruct,
};

/** Throws when a response does not match its handler's schema. Handlers without a schema may return anything. */
export function assertHandlerResponse(handler: HandlerType, response: unknown): void {
  const struct = responseStructs[handler];
  if (!struct) return;
  const { issues } = v.safeParse(struct, response, { abortEarly: true });
  if (issues) throw rpcErrors.internal(`The Moxel's answer to "${handler}" is malformed: ${describeIssue(issues[0])}.`);
}
