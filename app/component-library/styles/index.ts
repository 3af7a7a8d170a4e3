import { FontWeight, fontFace } from '@nembra/design-system';

/** Colours that are the same in every theme. */
export const colors = {
  blackTransparent: 'rgba(0, 0, 0, 0.5)',
  whiteTransparent: 'rgba(255, 255, 255, 0.7)',
  white: '#FFFFFF',
  transparent: 'transparent',
  overlay: 'rgba(242, 244, 246, 0.33)',
  applePayBlack: '#000000',
  applePayWhite: '#FFFFFF',
  telegramBlue: '#29B6F6',
  btnBlack: '#1C1E21',
  btnBlackText: '#FFFFFF',
  btnBlackInverse: 'rgba(60, 77, 157, 0.1)',
  modalScrollButton: '#ECEEFF',
  gettingStartedPageBackgroundColor: '#EAC2FF',
  gettingStartedTextColor: '#3D065F',
  gettingStartedPageBackgroundColorLightMode: '#FFF2EB',
  /** The dark backgrounds of the payment providers' pages. */
  transakCheckoutDark: '#1a1a1a',
  moonpayCheckoutDark: '#131416',
  banxaCheckoutDark: '#0D0D0F',
} as const;

export const onboardingCarouselColors = {
  one: { color: '#190066', background: '#E5FFC3' },
  two: { color: '#3D065F', background: '#FFA680' },
  three: { color: '#190066', background: '#CCE7FF' },
} as const;

export const baseStyles = { flexGrow: { flex: 1 }, flexStatic: { flex: 0 } } as const;

const regular = { fontFamily: fontFace({ weight: FontWeight.Regular }) };

export const fontStyles = {
  normal: regular,
  light: regular,
  thin: regular,
  medium: { fontFamily: fontFace({ weight: FontWeight.Medium }) },
  bold: { fontFamily: fontFace({ weight: FontWeight.Bold }) },
} as const;
