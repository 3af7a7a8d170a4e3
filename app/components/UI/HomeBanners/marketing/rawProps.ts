import { isRecord } from '@nembra/primitives';
import { type BannerProperty, type BannerRecord, readProperty } from '~/core/Marketing';

type Banner = Pick<BannerRecord, 'properties'> | null | undefined;

/** A property of a campaign. The service may nest all properties one level deeper. */
export function getRawProp(banner: Banner, key: string): BannerProperty | undefined {
  const properties = banner?.properties;
  const nested = properties?.properties;
  const held = isRecord(nested) ? nested : properties;
  return held && Object.hasOwn(held, key) ? readProperty(held[key]) : undefined;
}

const readText = (banner: Banner, key: string, types: readonly string[]): string | null => {
  const { type = '', value } = getRawProp(banner, key) ?? {};
  return types.includes(type) && typeof value === 'string' ? value : null;
};

export const getRawStringProp = (banner: Banner, key: string) => readText(banner, key, ['string']);
export const getRawStringOrImageProp = (banner: Banner, key: string) => readText(banner, key, ['string', 'image']);

export function getRawBooleanProp(banner: Banner, key: string): boolean | null {
  const { type, value } = getRawProp(banner, key) ?? {};
  if (type !== 'boolean') return null;
  if (typeof value === 'boolean') return value;
  return value === 'true' ? true : value === 'false' ? false : null;
}

/** Property names that campaigns use. */
export const BANNER_PROPS = {
  CAMPAIGN: 'campaign_name',
  VARIANT: 'variant_name',
  TITLE: 'title',
  BODY: 'body',
  IMAGE: 'image',
  CTA: 'cta_text',
  LINK: 'link',
} as const;
