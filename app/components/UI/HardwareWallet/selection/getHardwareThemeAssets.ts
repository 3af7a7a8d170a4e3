import { AppThemeKey } from '@nembra/design-system';

/** An icon stands on a tile of the opposite brightness. */
export function getHardwareThemeAssets(themeKey: AppThemeKey) {
  return themeKey === AppThemeKey.dark
    ? { tileClassName: 'bg-white', iconClassName: 'text-black' }
    : { tileClassName: 'bg-black', iconClassName: 'text-white' };
}
