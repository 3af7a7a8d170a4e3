import { AvatarAccountVariant } from '@nembra/design-system';
import { VARIANT_BY_AVATARACCOUNT_TYPE } from '../AccountAvatar';

const VARIANTS: Record<string, AvatarAccountVariant> = {
  ...VARIANT_BY_AVATARACCOUNT_TYPE,
  ...Object.fromEntries(Object.values(AvatarAccountVariant).map((variant) => [variant, variant])),
};

/** The style of avatar for a stored setting, or for a variant itself. */
export function getAvatarAccountVariant(setting?: string | null): AvatarAccountVariant {
  return VARIANTS[setting ?? ''] ?? AvatarAccountVariant.Nembricon;
}
