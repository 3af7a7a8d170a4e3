import { fontFace, typography } from '@nembra/design-system';
import type { TextVariant } from './types';

/**
 * The font family of a variant, for text that is not rendered by `Text`. An explicit weight overrides the variant's.
 */
export function getFontFamily(
  variant: TextVariant,
  fontWeight?: string | number,
  fontStyle?: 'normal' | 'italic',
): string {
  return fontFace({ weight: fontWeight ?? typography[variant].fontWeight, isItalic: fontStyle === 'italic' });
}
