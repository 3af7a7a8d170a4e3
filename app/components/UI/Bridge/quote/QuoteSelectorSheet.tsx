import { type BridgeQuote, UnifiedSwapBridgeEventName } from '@nembra/bridge-controller';
import { type BottomSheetRef, ListItem, Tag, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setSelectedQuoteRequestId } from '~/actions/bridge';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectBridgeQuotes, selectDestToken } from '~/selectors/bridge';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatAmountWithLocaleSeparators } from '~/util/amounts';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { formatCurrency, formatSecondaryTokenAmount } from '~/util/swaps';
import { describeDuration } from './QuoteDetailsCard';
import { selectAreQuotesCurrent } from './tradeRequest';

/** All quotes for the trade, the cheapest first. */
export function QuoteSelectorSheet() {
  const navigation = useNavigation();
  const dispatch = useDispatch();
  const sheet = useRef<BottomSheetRef>(null);
  const { sortedQuotes, activeQuote, recommendedQuote } = useSelector(selectBridgeQuotes);
  const areCurrent = useSelector(selectAreQuotesCurrent);
  const destToken = useSelector(selectDestToken);
  const currency = useSelector(selectCurrentCurrency);

  useEffect(() => track(UnifiedSwapBridgeEventName.AllQuotesOpened), []);

  const choose = (quote: BridgeQuote) => {
    track(UnifiedSwapBridgeEventName.QuoteSelected, { provider: quote.quote.bridgeId });
    dispatch(setSelectedQuoteRequestId(quote.quote.requestId));
    sheet.current?.onCloseBottomSheet();
  };
  const costOf = ({ cost }: BridgeQuote) =>
    cost?.valueInCurrency === undefined
      ? undefined
      : strings('bridge.quote_cost', { cost: formatCurrency(Math.max(0, Number(cost.valueInCurrency)), currency) });

  return (
    <TitledSheet ref={sheet} title={strings('bridge.all_quotes')} goBack={() => goBackIfFocused(navigation)}>
      {areCurrent ? null : <Text color={TextColor.TextAlternative}>{strings('bridge.quote_refreshing')}</Text>}
      {(areCurrent ? sortedQuotes : []).map((quote) => {
        const amount = formatAmountWithLocaleSeparators(formatSecondaryTokenAmount(quote.toTokenAmount?.amount) ?? '0');
        return (
          <ListItem
            key={quote.quote.requestId}
            title={nameOf(quote)}
            titleEndAccessory={
              quote === recommendedQuote ? <Tag severity="success">{strings('bridge.best_quote')}</Tag> : null
            }
            description={describeDuration(quote.estimatedProcessingTimeInSeconds)}
            value={`${amount} ${destToken?.symbol ?? ''}`}
            subvalue={costOf(quote)}
            isSelected={quote === activeQuote}
            onPress={() => choose(quote)}
            testID={`bridge-quote-${quote.quote.bridgeId}`}
          />
        );
      })}
    </TitledSheet>
  );
}

const nameOf = ({ quote }: BridgeQuote) => quote.bridgeId.charAt(0).toUpperCase() + quote.bridgeId.slice(1);

function track(event: string, properties?: Record<string, unknown>): void {
  EngineHolder.context.BridgeController.trackUnifiedSwapBridgeEvent(event, properties);
}
