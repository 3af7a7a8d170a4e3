import { IconName } from '@nembra/design-system';

/** The icon of a reward, an activity or a boost. The programme may name one that this version does not have. */
export const getIconName = (name: string | undefined, fallback: IconName = 'Gift'): IconName =>
  name && Object.hasOwn(IconName, name) ? IconName[name as IconName] : fallback;
