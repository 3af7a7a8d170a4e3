import { Text } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { TradeStop } from '~/util/swaps';
import { BridgeWarningSheetSelectorsIDs } from '../testIds';
import { WarningSheet } from './WarningSheet';

/** Nobody knows what the two tokens are worth, so the user has to judge. */
export function MissingPriceModal() {
  return (
    <WarningSheet
      title={strings('bridge.missing_price_title')}
      answers={TradeStop.MissingPrice}
      testID={BridgeWarningSheetSelectorsIDs.MISSING_PRICE}
    >
      <Text>{strings('bridge.missing_price_description')}</Text>
    </WarningSheet>
  );
}
