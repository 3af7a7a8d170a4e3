import { Text } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { TradeStop } from '~/util/swaps';
import { BridgeWarningSheetSelectorsIDs } from '../testIds';
import { WarningSheet } from './WarningSheet';

/** Warns that the prices of the two tokens are not known, so the user must judge the trade. */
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
