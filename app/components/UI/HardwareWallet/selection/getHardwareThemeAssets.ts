import { AppThemeKey } from '@nembra/design-system';

/** What stands on a tile, which has the opposite brightness of the theme. */
export function getHardwareThemeAssets(themeKey: AppThemeKey) {
  return themeKey === AppThemeKey.dark
    ? { qrIconTileClassName: 'bg-white', qrIconClassName: 'text-black', logoColor: 'black' }
    : { qrIconTileClassName: 'bg-black', qrIconClassName: 'text-white', logoColor: 'white' };
}
