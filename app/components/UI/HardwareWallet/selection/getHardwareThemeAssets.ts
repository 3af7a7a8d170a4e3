import { AppThemeKey } from '@nembra/design-system';

/** Colours for a tile, which is dark in the light theme and light in the dark one. */
export function getHardwareThemeAssets(themeKey: AppThemeKey) {
  return themeKey === AppThemeKey.dark
    ? { qrIconTileClassName: 'bg-white', qrIconClassName: 'text-black', logoColor: 'black' }
    : { qrIconTileClassName: 'bg-black', qrIconClassName: 'text-white', logoColor: 'white' };
}
