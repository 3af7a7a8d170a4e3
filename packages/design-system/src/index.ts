/** The components, colours, text styles and icons of all screens. */

// Components are exported by name: `export *` would evaluate every one of them before the first screen.
export { mergeTwClassName } from './classes/mergeTwClassName';
export { type ClassName, type Tailwind, useTailwind } from './classes/useTailwind';
export { AvatarAccount, type AvatarAccountProps } from './components/Avatar/AvatarAccount';
export {
  AvatarBase,
  type AvatarBaseProps,
  AvatarBaseShape,
  AvatarBaseSize,
  AvatarTokenSize,
  pointsByAvatarSize,
  TWCLASSMAP_AVATARBASE_HASBORDER_SIZE_DIMENSION,
  TWCLASSMAP_AVATARBASE_SIZE_BORDER,
  TWCLASSMAP_AVATARBASE_SIZE_BORDERRADIUSS_SQUARE,
  TWCLASSMAP_AVATARBASE_SIZE_DIMENSION,
} from './components/Avatar/AvatarBase';
export { AvatarFavicon } from './components/Avatar/AvatarFavicon';
export { AvatarIcon, type AvatarIconProps, AvatarIconSeverity } from './components/Avatar/AvatarIcon';
export { AvatarNetwork, type AvatarNetworkProps } from './components/Avatar/AvatarNetwork';
export { AvatarToken, type AvatarTokenProps } from './components/Avatar/AvatarToken';
export { AvatarAccountVariant } from './components/Avatar/identicon';
export {
  BadgeCount,
  type BadgeCountProps,
  BadgeCountSize,
  MAP_BADGECOUNT_SIZE_TEXTVARIANT,
  TWCLASSMAP_BADGECOUNT_SIZE_CONTAINER,
} from './components/Badge/BadgeCount';
export { BadgeIcon, type BadgeIconProps } from './components/Badge/BadgeIcon';
export { BadgeNetwork } from './components/Badge/BadgeNetwork';
export {
  type BadgeOffsets,
  BadgeWrapper,
  BadgeWrapperPosition,
  type BadgeWrapperProps,
} from './components/Badge/BadgeWrapper';
export {
  BannerAlert,
  type BannerAlertProps,
  BannerAlertSeverity,
  MAP_BANNER_ALERT_SEVERITY_BACKGROUND_COLOR,
  MAP_BANNER_ALERT_SEVERITY_ICON_COLOR,
  MAP_BANNER_ALERT_SEVERITY_ICON_NAME,
} from './components/Banner/BannerAlert';
export { BannerBase, BannerBaseActionButtonLayout, type BannerBaseProps } from './components/Banner/BannerBase';
export { BottomSheet, type BottomSheetProps, type BottomSheetRef } from './components/BottomSheet/BottomSheet';
export {
  BottomSheetDialog,
  type BottomSheetDialogProps,
  type BottomSheetDialogRef,
} from './components/BottomSheet/BottomSheetDialog';
export { BottomSheetHeader } from './components/BottomSheet/BottomSheetHeader';
export {
  DEFAULT_BOTTOMSHEETDIALOG_DISMISSTHRESHOLD,
  DEFAULT_BOTTOMSHEETDIALOG_DISPLAY_DURATION,
  DEFAULT_BOTTOMSHEETDIALOG_SWIPETHRESHOLD_DURATION,
  DEFAULT_OVERLAY_ANIMATION_DURATION,
} from './components/BottomSheet/constants';
export { prepareSheets } from './components/BottomSheet/prepareSheets';
export { Box } from './components/Box/Box';
export { BoxColumn, type BoxColumnProps } from './components/Box/BoxColumn';
export { BoxRow, type BoxRowProps } from './components/Box/BoxRow';
export { hasOnlyText, TextOrChildren } from './components/Box/TextOrChildren';
export {
  BoxAlignItems,
  BoxBackgroundColor,
  BoxBorderColor,
  BoxFlexDirection,
  BoxFlexWrap,
  BoxJustifyContent,
  type BoxProps,
  SPACING_PROPS,
  type Steps,
} from './components/Box/types';
export { Button } from './components/Button/Button';
export { ButtonBase, TWCLASSMAP_BUTTONBASE_SIZE_DIMENSION } from './components/Button/ButtonBase';
export { ButtonIcon, type ButtonIconProps, ButtonIconSize } from './components/Button/ButtonIcon';
export { MainActionButton, type MainActionButtonProps } from './components/Button/MainActionButton';
export { TextButton, type TextButtonProps } from './components/Button/TextButton';
export {
  type ButtonBaseProps,
  ButtonBaseSize,
  type ButtonColors,
  type ButtonProps,
  ButtonSize,
  ButtonVariant,
} from './components/Button/types';
export { Content, type ContentProps, ContentVariant } from './components/Content/Content';
export { CopyButton, type CopyButtonProps } from './components/CopyButton/CopyButton';
export { Dialog, type DialogProps } from './components/Dialog/Dialog';
export { Figure, type FigureProps } from './components/Figure/Figure';
export {
  FilterButton,
  type FilterButtonProps,
  FilterButtonSize,
  FilterButtonVariant,
} from './components/Form/FilterButton';
export {
  HelpText,
  type HelpTextProps,
  HelpTextSeverity,
  MAP_HELPTEXT_SEVERITY_COLOR,
} from './components/Form/HelpText';
export {
  ICON_ALERT_SEVERITY_MAP,
  IconAlert,
  type IconAlertProps,
  IconAlertSeverity,
} from './components/Form/IconAlert';
export { Label } from './components/Form/Label';
export {
  SelectButton,
  SelectButtonEndArrow,
  type SelectButtonProps,
  SelectButtonSize,
  SelectButtonVariant,
} from './components/Form/SelectButton';
export { HeaderRoot } from './components/Header/HeaderRoot';
export { HeaderSearch, type HeaderSearchProps, HeaderSearchVariant } from './components/Header/HeaderSearch';
export { HeaderStandard, type HeaderStandardProps, LARGEST_SCALE_IN_BAR } from './components/Header/HeaderStandard';
export {
  HeaderStandardAnimated,
  type HeaderStandardAnimatedProps,
  useHeaderStandardAnimated,
} from './components/Header/HeaderStandardAnimated';
export {
  HeaderStandardCenterColumn,
  type HeaderStandardCenterColumnProps,
} from './components/Header/HeaderStandardCenterColumn';
export { GlyphDrawing, type GlyphDrawingProps } from './components/Icon/GlyphDrawing';
export { Icon } from './components/Icon/Icon';
export { IconColor, IconName, type IconProps, IconSize } from './components/Icon/types';
export { ForeignSvg } from './components/ImageOrSvg/ForeignSvg';
export { ImageOrSvg, type ImageOrSvgProps, isSvg, type PictureSource, uriOf } from './components/ImageOrSvg/ImageOrSvg';
export { isSafeDrawing } from './components/ImageOrSvg/isSafeDrawing';
export { Input, type InputProps } from './components/Input/Input';
export { SearchTextField } from './components/Input/SearchTextField';
export { ActionListItem, type ActionListItemProps } from './components/List/ActionListItem';
export { ChoiceRow, type ChoiceRowProps } from './components/List/ChoiceRow';
export { KeyValueRow, type KeyValueRowProps, KeyValueRowVariant } from './components/List/KeyValueRow';
export { KeyValueSelect, type KeyValueSelectProps, KeyValueSelectVariant } from './components/List/KeyValueSelect';
export { ListItem, type ListItemProps, ListItemVariant } from './components/List/ListItem';
export { SelectableRow, type SelectableRowProps } from './components/List/SelectableRow';
export { type LogoProps, Mark } from './components/Logo/Mark';
export { MarkRuler, type MarkRulerProps } from './components/Logo/MarkRuler';
export { SplashMark, type SplashMarkProps } from './components/Logo/SplashMark';
export { WordMark } from './components/Logo/WordMark';
export { drawQrCode, QrCode, type QrCodeProps } from './components/QrCode/QrCode';
export { Graduations, type GraduationsProps, TICK_WIDTH, type Tick } from './components/Ruler/Graduations';
export { ProgressRuler, type ProgressRulerProps, type RulerTone } from './components/Ruler/ProgressRuler';
export { QuoteCountdown, type QuoteCountdownProps } from './components/Ruler/QuoteCountdown';
export { type ScaleLabel, ScaleRuler } from './components/Ruler/ScaleRuler';
export { type Share, ShareRuler, type ShareRulerProps } from './components/Ruler/ShareRuler';
export { StationRuler, type StationRulerProps } from './components/Ruler/StationRuler';
export { ButtonRow } from './components/Screen/ButtonRow';
export { PhoneFrame } from './components/Screen/PhoneFrame';
export { Screen, type ScreenProps } from './components/Screen/Screen';
export { SectionDivider } from './components/SectionHeader/SectionDivider';
export { SectionHeader, type SectionHeaderProps } from './components/SectionHeader/SectionHeader';
export {
  SegmentedControl,
  type SegmentedControlProps,
  SegmentedControlSize,
} from './components/SegmentedControl/SegmentedControl';
export { maskOf, SensitiveTextLength } from './components/SensitiveText/maskOf';
export { SensitiveText, type SensitiveTextProps } from './components/SensitiveText/SensitiveText';
export { Skeleton, type SkeletonProps } from './components/Skeleton/Skeleton';
export { DEFAULT_MARKS, Slider, type SliderMark, SliderMarkColor, type SliderProps } from './components/Slider/Slider';
export { Spinner, type SpinnerProps } from './components/Spinner/Spinner';
export { Switch, type SwitchProps } from './components/Switch/Switch';
export { TabEmptyState, type TabEmptyStateProps } from './components/TabEmptyState/TabEmptyState';
export {
  MAP_TAG_SEVERITY_BACKGROUND,
  MAP_TAG_SEVERITY_ICON_COLOR,
  MAP_TAG_SEVERITY_TEXT_COLOR,
  Tag,
  type TagProps,
  TagSeverity,
} from './components/Tag/Tag';
export { getFigureScale, getFigureSize } from './components/Text/getFigureScale';
export { Text } from './components/Text/Text';
export {
  faceStyle,
  sizeByVariant,
  TWCLASSMAP_TEXT_FONTWEIGHT,
  TWCLASSMAP_TEXT_VARIANT_FONTWEIGHT,
} from './components/Text/textStyle';
export { TextColor, type TextProps, TextVariant } from './components/Text/types';
export { TitleAlert } from './components/Title/TitleAlert';
export { TitleHub } from './components/Title/TitleHub';
export { TitleStandard, type TitleStandardProps } from './components/Title/TitleStandard';
export { TitleSubpage } from './components/Title/TitleSubpage';
export { TOAST_TOP_PADDING } from './components/Toast/constants';
export { Toast, type ToastOptions, ToastSeverity } from './components/Toast/Toast';
export { Toaster } from './components/Toast/Toaster';
export {
  dismissToast,
  holdToasts,
  registerToaster,
  restToastsOnBar,
  suppressToasts,
  type ToastHost,
  toast,
  withdrawToast,
} from './components/Toast/toast';
export { Touchable, type TouchableProps } from './components/Touchable/Touchable';
export { useIsAnyLayerOpen, useWayOut } from './components/useWayOut';
export { type ControlWords, ControlWordsProvider, useControlWords } from './controlWords';
export { DesignSystemProvider, type DesignSystemProviderProps } from './DesignSystemProvider';
export { FontFamily, FontStyle, FontWeight, fontFace } from './fonts/fontFace';
export { loadFirstFaces } from './fonts/loadFirstFaces';
export { useFontFaces } from './fonts/useFontFaces';
export { type Loop, useLoop } from './motion/useLoop';
export { useReducedMotion } from './motion/useReducedMotion';
export { type Timing, useTimedValue } from './motion/useTimedValue';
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
export { useIsWindowShort } from './useIsWindowShort';
export { useIsTextEnlarged, useOneLine, useTextScale } from './useTextScale';
