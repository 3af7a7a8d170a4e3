import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { PredictBuyPreviewSelectorsIDs as ids } from './testIds';

/** The reason why the order cannot be placed. */
export function PredictBuyError({ errorMessage }: { errorMessage: string | undefined }) {
  const tw = useTailwind();
  if (!errorMessage) return null;
  return (
    <Text
      variant={TextVariant.BodySm}
      color={TextColor.ErrorDefault}
      aria-live="polite"
      style={tw('px-6 text-center')}
      testID={ids.ERROR}
    >
      {errorMessage}
    </Text>
  );
}
