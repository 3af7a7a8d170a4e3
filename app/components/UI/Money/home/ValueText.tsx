/*
 * Renders an amount that privacy mode hides and picks its colour from the text itself: a leading
 * '+', as in '+$5.00', gives the success colour, while '$0.00' or '-$1.00' keeps the default.
 */
import { FontWeight, SensitiveText, SensitiveTextLength, TextColor, TextVariant } from '@nembra/design-system';

type ValueTextProps = { children: string; testID?: string; privacyMode: boolean };

/** An earned amount. */
export function ValueText({ children, testID, privacyMode }: ValueTextProps) {
  return (
    <SensitiveText
      isHidden={privacyMode}
      length={SensitiveTextLength.Medium}
      variant={TextVariant.BodyMd}
      fontWeight={FontWeight.Medium}
      color={children.startsWith('+') ? TextColor.SuccessDefault : TextColor.TextDefault}
      testID={testID}
    >
      {children}
    </SensitiveText>
  );
}
