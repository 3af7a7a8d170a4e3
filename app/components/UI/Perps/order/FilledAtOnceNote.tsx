import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';

/** Explains that the market has already passed the limit price. */
export const FilledAtOnceNote = () => (
  <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.FILLED_AT_ONCE}>
    {strings('perps.order.filled_at_once')}
  </Text>
);
