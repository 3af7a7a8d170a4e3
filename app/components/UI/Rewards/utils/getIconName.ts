import { IconName } from '@nembra/design-system';

/** Returns the icon of a reward, an activity or a boost, or the fallback if this version does not have it. */
export const getIconName = (name: string | undefined, fallback: IconName = 'Gift'): IconName =>
  name && Object.hasOwn(IconName, name) ? IconName[name as IconName] : fallback;
