/*
 * Draws its children as the title of the design system's header, in a text style chosen by
 * `variant`.
 */
import { HeaderStandard, TextVariant } from '@nembra/design-system';
import { type HeaderBaseProps, HeaderBaseVariant } from './types';

export const HEADERBASE_TEST_ID = 'header';
export const HEADERBASE_TITLE_TEST_ID = 'header-title';

export const HEADERBASE_VARIANT_TEXT_VARIANTS: Record<HeaderBaseVariant, TextVariant> = {
  [HeaderBaseVariant.Compact]: TextVariant.HeadingSm,
  [HeaderBaseVariant.Display]: TextVariant.HeadingLg,
};

/** A title with an accessory at the start and at the end. */
export function HeaderBase({
  children,
  variant = HeaderBaseVariant.Compact,
  testID = HEADERBASE_TEST_ID,
  ...props
}: HeaderBaseProps) {
  // A caller's `testID` replaces the header's, while the title keeps its own. `title` and
  // `titleProps` follow the spread, so they cannot be overridden.
  return (
    <HeaderStandard
      {...props}
      testID={testID}
      title={children}
      titleProps={{ variant: HEADERBASE_VARIANT_TEXT_VARIANTS[variant], testID: HEADERBASE_TITLE_TEST_ID }}
    />
  );
}
