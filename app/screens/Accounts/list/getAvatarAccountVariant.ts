import { AvatarAccountVariant } from '@nembra/design-system';

/** The styles as the settings store them. */
export const AvatarAccountType = { JazzIcon: 'JazzIcon', Blockies: 'Blockies', Nembricon: 'Nembricon' } as const;

const VARIANTS: Record<string, AvatarAccountVariant> = {
  [AvatarAccountType.JazzIcon]: AvatarAccountVariant.Jazzicon,
  [AvatarAccountType.Blockies]: AvatarAccountVariant.Blockies,
  [AvatarAccountType.Nembricon]: AvatarAccountVariant.Nembricon,
  ...Object.fromEntries(Object.values(AvatarAccountVariant).map((variant) => [variant, variant])),
};

/** The style of avatar for a stored setting, or for a variant itself. */
export function getAvatarAccountVariant(setting?: string | null): AvatarAccountVariant {
  return VARIANTS[setting ?? ''] ?? AvatarAccountVariant.Nembricon;
}
