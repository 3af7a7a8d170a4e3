import { AssetIdSchema, CaipChainIdSchema, LabelSchema, PriceSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { PRICE_ALERT_PERIODS, type PriceAlert } from './types';

const common = {
  id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(100)),
  asset: AssetIdSchema,
  threshold: PriceSchema,
  recurring: v.boolean(),
  active: v.boolean(),
};
const AlertSchema = v.variant('type', [
  v.object({ type: v.literal('price'), ...common, currency: LabelSchema }),
  v.object({
    type: v.literal('percent'),
    ...common,
    period: v.picklist(PRICE_ALERT_PERIODS),
    // Any value other than "up" counts as a fall.
    direction: v.pipe(
      v.string(),
      v.transform((direction) => (direction === 'up' ? 'up' : 'down')),
    ),
  }),
]);

/** Alerts of a kind that this version does not know are left out. */
export const readPriceAlerts = (body: unknown): PriceAlert[] => v.parse(usableEntries<PriceAlert>(AlertSchema), body);
export const readPriceAlert = (body: unknown): PriceAlert => v.parse(AlertSchema, body);
export const readSupportedChains = (body: unknown) => v.parse(usableEntries(CaipChainIdSchema), body);
