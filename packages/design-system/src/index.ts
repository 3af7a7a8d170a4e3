export { mergeTwClassName } from './classes/mergeTwClassName';
export { type ClassName, type Tailwind, useTailwind } from './classes/useTailwind';
export * from './components/Avatar/AvatarAccount';
export * from './components/Avatar/AvatarBase';
export * from './components/Avatar/AvatarFavicon';
export * from './components/Avatar/AvatarIcon';
export * from './components/Avatar/AvatarNetwork';
export * from './components/Avatar/AvatarToken';
export { AvatarAccountVariant } from './components/Avatar/identicon';
export * from './components/Badge/BadgeCount';
export * from './components/Badge/BadgeIcon';
export * from './components/Badge/BadgeNetwork';
export * from './components/Badge/BadgeWrapper';
export * from './components/Banner/BannerAlert';
export * from './components/Banner/BannerBase';
export * from './components/BottomSheet/BottomSheet';
export * from './components/BottomSheet/BottomSheetDialog';
export * from './components/BottomSheet/BottomSheetHeader';
export {
  DEFAULT_BOTTOMSHEETDIALOG_DISMISSTHRESHOLD,
  DEFAULT_BOTTOMSHEETDIALOG_DISPLAY_DURATION,
  DEFAULT_BOTTOMSHEETDIALOG_SWIPETHRESHOLD_DURATION,
  DEFAULT_OVERLAY_ANIMATION_DURATION,
} from './components/BottomSheet/constants';
export * from './components/Box/Box';
export * from './components/Box/BoxColumn';
export * from './components/Box/BoxRow';
export { isText, TextOrChildren } from './components/Box/TextOrChildren';
export * from './components/Box/types';
export * from './components/Button/Button';
export * from './components/Button/ButtonBase';
export * from './components/Button/ButtonIcon';
export * from './components/Button/MainActionButton';
export * from './components/Button/TextButton';
export * from './components/Button/types';
export * from './components/Content/Content';
export * from './components/CopyButton/CopyButton';
export * from './components/Dialog/Dialog';
export * from './components/Figure/Figure';
export * from './components/Form/FilterButton';
export * from './components/Form/HelpText';
export * from './components/Form/IconAlert';
export * from './components/Form/Label';
export * from './components/Form/SelectButton';
export * from './components/Header/HeaderRoot';
export * from './components/Header/HeaderSearch';
export * from './components/Header/HeaderStandard';
export * from './components/Header/HeaderStandardAnimated';
export * from './components/Header/HeaderStandardCenterColumn';
export * from './components/Icon/GlyphDrawing';
export { Icon } from './components/Icon/Icon';
export * from './components/Icon/types';
export * from './components/ImageOrSvg/ImageOrSvg';
export * from './components/Input/Input';
export * from './components/List/ActionListItem';
export * from './components/List/KeyValueRow';
export * from './components/List/KeyValueSelect';
export * from './components/List/ListItem';
export * from './components/List/SelectableRow';
export * from './components/Logo/Mark';
export * from './components/Logo/MarkRuler';
export * from './components/Logo/SplashMark';
export * from './components/Logo/WordMark';
export * from './components/QrCode/QrCode';
export * from './components/Ruler/Graduations';
export * from './components/Ruler/ProgressRuler';
export * from './components/Ruler/ScaleRuler';
export * from './components/Ruler/ShareRuler';
export * from './components/Screen/ButtonRow';
export * from './components/Screen/PhoneFrame';
export * from './components/Screen/Screen';
export * from './components/SectionHeader/SectionDivider';
export * from './components/SectionHeader/SectionHeader';
export * from './components/SegmentedControl/SegmentedControl';
export * from './components/SensitiveText/maskOf';
export * from './components/SensitiveText/SensitiveText';
export * from './components/Skeleton/Skeleton';
export * from './components/Slider/Slider';
export * from './components/Spinner/Spinner';
export * from './components/Switch/Switch';
export * from './components/TabEmptyState/TabEmptyState';
export * from './components/Tag/Tag';
export * from './components/Text/Text';
export { faceStyle, TWCLASSMAP_TEXT_FONTWEIGHT, TWCLASSMAP_TEXT_VARIANT_FONTWEIGHT } from './components/Text/textStyle';
export * from './components/Text/types';
export * from './components/Title/TitleAlert';
export * from './components/Title/TitleHub';
export * from './components/Title/TitleStandard';
export * from './components/Title/TitleSubpage';
export { TOAST_TOP_PADDING } from './components/Toast/constants';
export * from './components/Toast/Toast';
export { Toaster } from './components/Toast/Toaster';
export * from './components/Toast/toast';
export * from './components/Touchable/Touchable';
export { useWayOut } from './components/useWayOut';
export { type ControlWords, ControlWordsProvider, useControlWords } from './controlWords';
export { DesignSystemProvider, type DesignSystemProviderProps } from './DesignSystemProvider';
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
  AlarmProvider,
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
export { useIsTextEnlarged, useOneLine, useTextScale } from './useTextScale';
