import { KeyValueRow } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectSourceToken } from '~/selectors/bridge';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatCurrency } from '~/util/swaps';
import { useTokenFiatRate } from '../inputs/useTokenFiatRate';
import { BridgeViewSelectorsIDs as IDs } from '../testIds';
import { useBridgeQuoteDataContext } from './BridgeQuoteDataProvider';
import { sumFees } from './sumFees';

/** The total cost of a trade. Shown beside the button, because on a short phone the single fees are below the edge. */
export function TotalFees() {
  const { activeQuote } = useBridgeQuoteDataContext();
  const rate = useTokenFiatRate(useSelector(selectSourceToken));
  const currency = useSelector(selectCurrentCurrency);
  const total = activeQuote && sumFees(activeQuote, rate);
  if (total === undefined) return null;
  return (
    <KeyValueRow
      twClassName="min-h-8 py-0"
      keyLabel={strings('bridge.fees')}
      value={formatCurrency(total, currency)}
      testID={IDs.TOTAL_FEES}
    />
  );
}
