import { fontFace, typography } from '@nembra/design-system';
import type { TextVariant } from './types';

/** The face of a variant, for a style that is not drawn by `Text`; an explicit weight replaces that of the variant. */
export function getFontFamily(
  variant: TextVariant,
  fontWeight?: string | number,
  fontStyle?: 'normal' | 'italic',
): string {
  return fontFace({ weight: fontWeight ?? typography[variant].fontWeight, isItalic: fontStyle === 'italic' });
}
