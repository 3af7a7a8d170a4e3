import { BannerAlert, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { usePriceImpactFiat, usePriceImpactViewData } from '~/hooks/usePriceImpactViewData';
import { strings, type TextKey } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { PriceImpactModalType, TradeStop } from '~/util/swaps';
import { BridgeWarningSheetSelectorsIDs } from '../testIds';
import { selectShownQuote, WarningSheet } from './WarningSheet';

/** Explains how far the trade itself moves the price against the user. */
export function PriceImpactModal() {
  const { type } = useParams<{ type?: PriceImpactModalType }>();
  const quote = useSelector(selectShownQuote);
  const { level, formattedPriceImpact } = usePriceImpactViewData(quote?.quote.priceData.priceImpact.amount);
  const formattedPriceImpactFiat = usePriceImpactFiat(quote);
  const isExecution = type === PriceImpactModalType.Execution;
  return (
    <WarningSheet
      title={strings(isExecution ? 'bridge.price_impact_high' : 'bridge.price_impact')}
      answers={isExecution ? TradeStop.PriceImpact : undefined}
      isDanger
      testID={BridgeWarningSheetSelectorsIDs.PRICE_IMPACT}
    >
      <PriceImpactDescription
        content={isExecution ? 'bridge.price_impact_execution' : 'bridge.price_impact_info'}
        formattedPriceImpact={formattedPriceImpact}
        formattedPriceImpactFiat={formattedPriceImpactFiat}
        isDanger={level === 'error'}
      />
    </WarningSheet>
  );
}

type PriceImpactDescriptionProps = {
  content: TextKey;
  formattedPriceImpact: string | undefined;
  formattedPriceImpactFiat: string | undefined;
  isDanger: boolean;
};

export function PriceImpactDescription({
  content,
  formattedPriceImpact,
  formattedPriceImpactFiat,
  isDanger,
}: PriceImpactDescriptionProps) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-4')}>
      <Text color={TextColor.TextAlternative}>{strings(content, { priceImpact: formattedPriceImpact ?? '0' })}</Text>
      {formattedPriceImpactFiat && isDanger ? (
        <BannerAlert
          severity="danger"
          description={strings('bridge.price_impact_fiat_alert', { priceImpactFiat: formattedPriceImpactFiat })}
        />
      ) : null}
    </View>
  );
}
