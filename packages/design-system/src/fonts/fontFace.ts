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

/** The name of the font face for a weight and style, as the app has loaded it. */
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

/** The phone's own font in a weight. The spacing of the headings is made for the app's faces, and is taken back. */
export function systemFace(weight: string | number = FontWeight.Regular): TextStyle {
  return {
    fontFamily: Platform.OS === 'web' ? 'Roboto, "Noto Sans", sans-serif' : 'sans-serif',
    fontWeight: SYSTEM_WEIGHTS[FACE_BY_WEIGHT[String(weight)] ?? 'Regular'],
    letterSpacing: 0,
  };
}

// A browser without the face, or a letter that it lacks, would fall back to a face with serifs.
function inBrowser(face: string, others: string): string {
  return Platform.OS === 'web' ? `${face}, ${others}` : face;
}
