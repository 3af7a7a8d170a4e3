import { ButtonIcon, IconColor, KeyValueRow, Skeleton, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { getAssetIdOfBridgeToken } from '~/util/swaps';
import { type BatchSellTokenData, formatQuoteDisplayValue, sumReceived } from '../review/tokenData';
import { useBatchSellTokenData } from '../review/useBatchSellTokenData';
import { BatchSellQuoteDetailsModalSelectorsIDs as IDs } from '../testIds';

const { MODALS } = RouteNames.BRIDGE;

/** The proceeds of each token and the total. */
export function BatchSellQuoteDetailsModal() {
  const navigation = useNavigation<NavigationReference & { isFocused(): boolean }>();
  const { destToken, isLoading, sourceTokens, tokenDataByAssetId } = useBatchSellTokenData();
  const currency = useSelector(selectCurrentCurrency);
  const tokenData = sourceTokens.flatMap((token) => tokenDataByAssetId[getAssetIdOfBridgeToken(token) ?? ''] ?? []);
  const write = (kind: 'amount' | 'minimum') =>
    formatQuoteDisplayValue({ ...sumReceived(tokenData, kind), symbol: destToken?.symbol ?? '', currency });
  return (
    <TitledSheet
      title={strings('batch_sell.details')}
      goBack={() => goBackIfFocused(navigation)}
      closeButtonProps={{ testID: IDs.CLOSE_BUTTON }}
      testID={IDs.SHEET}
    >
      <BatchSellQuoteDetails
        tokenData={tokenData}
        totalReceived={write('amount')}
        minimumReceived={write('minimum')}
        isLoading={isLoading}
        onMinimumReceivedInfoPress={() =>
          navigation.navigate(MODALS.ROOT, { screen: MODALS.BATCH_SELL_MINIMUM_RECEIVED_INFO_MODAL })
        }
      />
    </TitledSheet>
  );
}

type QuoteDetailsProps = {
  tokenData: readonly BatchSellTokenData[];
  totalReceived: string;
  minimumReceived: string;
  isLoading?: boolean;
  isTokenDetailsExpanded?: boolean;
  onMinimumReceivedInfoPress(): void;
};

export function BatchSellQuoteDetails({
  tokenData,
  totalReceived,
  minimumReceived,
  isLoading = false,
  isTokenDetailsExpanded = true,
  onMinimumReceivedInfoPress,
}: QuoteDetailsProps) {
  const tw = useTailwind();
  const currency = useSelector(selectCurrentCurrency);
  return (
    <View>
      {isTokenDetailsExpanded
        ? tokenData.map(({ key, tokenSymbol, quote, ...data }) => {
            const dest = quote?.quote.dest;
            return (
              <KeyValueRow
                key={key || tokenSymbol}
                testID={`${IDs.QUOTE_ROW}-${tokenSymbol}`}
                keyLabel={tokenSymbol}
                value={
                  data.isLoading ? (
                    <Skeleton width={80} height={20} testID={IDs.QUOTE_ROW_RECEIVED_AMOUNT_SKELETON} />
                  ) : dest ? (
                    formatQuoteDisplayValue({
                      amount: dest.normalizedAmount,
                      valueInCurrency: dest.valueInCurrency,
                      symbol: dest.asset?.symbol ?? '',
                      currency,
                    })
                  ) : (
                    strings('batch_sell.no_quote')
                  )
                }
              />
            );
          })
        : null}
      <View style={tw('border-t border-muted')}>
        <KeyValueRow
          testID={IDs.TOTAL_RECEIVED_ROW}
          keyLabel={strings('batch_sell.total')}
          value={isLoading ? <Skeleton width={96} height={20} testID={IDs.TOTAL_RECEIVED_SKELETON} /> : totalReceived}
        />
        <KeyValueRow
          testID={IDs.MINIMUM_RECEIVED_ROW}
          keyLabel={strings('batch_sell.minimum')}
          keyEndAccessory={
            <ButtonIcon
              iconName="Info"
              size="sm"
              iconProps={{ color: IconColor.IconAlternative }}
              accessibilityLabel={strings('batch_sell.minimum_info')}
              onPress={onMinimumReceivedInfoPress}
              testID={IDs.MINIMUM_RECEIVED_INFO_BUTTON}
            />
          }
          value={
            isLoading ? <Skeleton width={96} height={20} testID={IDs.MINIMUM_RECEIVED_SKELETON} /> : minimumReceived
          }
        />
      </View>
    </View>
  );
}
