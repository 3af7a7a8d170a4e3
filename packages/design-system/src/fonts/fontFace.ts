import { Platform, type TextStyle } from 'react-native';

export const FontWeight = { Regular: 'regular', Medium: 'medium', Bold: 'bold' } as const;
export type FontWeight = (typeof FontWeight)[keyof typeof FontWeight];
export const FontFamily = { Default: 'default', Mono: 'mono' } as const;
export type FontFamily = (typeof FontFamily)[keyof typeof FontFamily];
export const FontStyle = { Normal: 'normal', Italic: 'italic' } as const;
export type FontStyle = (typeof FontStyle)[keyof typeof FontStyle];

const FACE_BY_WEIGHT: Record<string, 'Regular' | 'Medium' | 'SemiBold'> = {
  normal: 'Regular',
  regular: 'Regular',
  medium: 'Medium',
  '500': 'Medium',
  semibold: 'SemiBold',
  '600': 'SemiBold',
  bold: 'SemiBold',
  '700': 'SemiBold',
  '800': 'SemiBold',
  '900': 'SemiBold',
};

/** The name of the loaded font face for a weight and style. */
export function fontFace({
  weight = FontWeight.Regular,
  isItalic = false,
  isMono = false,
}: {
  weight?: string | number;
  isItalic?: boolean;
  isMono?: boolean;
}): string {
  const face = FACE_BY_WEIGHT[String(weight)] ?? 'Regular';
  if (isMono) return inBrowser(`GeistMono-${face === 'SemiBold' ? 'Medium' : face}`, 'monospace');
  return inBrowser(`Geist-${face}${isItalic ? 'Italic' : ''}`, '"Noto Sans", sans-serif');
}

const SYSTEM_WEIGHTS = { Regular: '400', Medium: '500', SemiBold: '600' } as const;

/** The phone's own font in a weight. Letter spacing is reset, since it is made for the app's fonts. */
export function systemFace(weight: string | number = FontWeight.Regular): TextStyle {
  return {
    fontFamily: Platform.OS === 'web' ? 'Roboto, "Noto Sans", sans-serif' : 'sans-serif',
    fontWeight: SYSTEM_WEIGHTS[FACE_BY_WEIGHT[String(weight)] ?? 'Regular'],
    letterSpacing: 0,
  };
}

// Without these fallbacks, a browser would draw missing letters in a serif font.
function inBrowser(face: string, others: string): string {
  return Platform.OS === 'web' ? `${face}, ${others}` : face;
}
