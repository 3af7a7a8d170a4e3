export { mergeTwClassName } from './classes/mergeTwClassName';
export { type ClassName, type Tailwind, useTailwind } from './classes/useTailwind';
export { Box } from './components/Box/Box';
export * from './components/Box/types';
export { Button } from './components/Button/Button';
export { ButtonBase, TWCLASSMAP_BUTTONBASE_SIZE_DIMENSION } from './components/Button/ButtonBase';
export { ButtonIcon, type ButtonIconProps, ButtonIconSize } from './components/Button/ButtonIcon';
export * from './components/Button/types';
export { GlyphDrawing, type GlyphDrawingProps } from './components/Icon/GlyphDrawing';
export { Icon } from './components/Icon/Icon';
export * from './components/Icon/types';
export { Spinner, type SpinnerProps } from './components/Spinner/Spinner';
export { Text } from './components/Text/Text';
export { TWCLASSMAP_TEXT_FONTWEIGHT, TWCLASSMAP_TEXT_VARIANT_FONTWEIGHT } from './components/Text/textStyle';
export * from './components/Text/types';
export { Touchable, type TouchableProps } from './components/Touchable/Touchable';
export { FontFamily, FontStyle, FontWeight, fontFace } from './fonts/fontFace';
export { useFontFaces } from './fonts/useFontFaces';
export {
  type Appearance,
  type AppTheme,
  AppThemeKey,
  getAssetFromTheme,
  mockTheme,
  type PhoneScheme,
} from './theme/AppTheme';
export {
  ThemeContext,
  ThemeProvider,
  ThemeSettingProvider,
  useAppTheme,
  useAppThemeFromContext,
  useAssetFromTheme,
  useTheme,
} from './theme/theme';
export { getThemeColors, pureBlackThemeColors, Theme, type ThemeColors, themeColors } from './theme/themeColors';
export { useColorSchemeCustom } from './theme/useColorSchemeCustom';
export { useThemeColors } from './theme/useThemeColors';
export { AnimationDuration } from './tokens/AnimationDuration';
export { brandColor } from './tokens/brandColor';
export { layout } from './tokens/layout';
export { LIGHT_MODE_SUCCESS_GREEN, type Palette } from './tokens/palette';
export {
  colors,
  darkTheme,
  lightTheme,
  pureBlackDarkTheme,
  resolveDarkTheme,
  type Shadow,
  type TokenTheme,
} from './tokens/themes';
export { fontFamilies, type TypeStyle, type Typography, typography } from './tokens/typography';
