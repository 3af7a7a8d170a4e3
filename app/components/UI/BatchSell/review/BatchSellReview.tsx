import type { BridgeToken } from '@nembra/bridge-controller';
import {
  Box,
  Button,
  ButtonIcon,
  ButtonSize,
  Content,
  Icon,
  IconColor,
  IconSize,
  Screen,
  SelectButton,
  Skeleton,
  Slider,
  Tag,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import {
  setBatchSellSourceTokenAmount,
  setBatchSellSourceTokenAmounts,
  setBatchSellSourceTokens,
  setBatchSellTokenSlippages,
} from '~/actions/bridge';
import { useIsQuoteTooOld } from '~/components/UI/Bridge';
import { TokenAvatar } from '~/components/UI/Tokens';
import { useIsGasIncluded7702Supported, useIsGasIncludedSTXSendBundleSupported } from '~/hooks/useGasIncludedSupport';
import { useRefreshSmartTransactionsLiveness } from '~/hooks/useRefreshSmartTransactionsLiveness';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectBatchSellSourceTokenAmounts, selectBatchSellTokenSlippages } from '~/selectors/bridge';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { getAssetIdOfBridgeToken, takeShareOfBalance } from '~/util/swaps';
import { trackBatchSellQuotePageReviewClicked } from '../analytics';
import { keyOf } from '../select/tokens';
import { getBatchSellSlippage, getSlippageDisplayValue } from '../slippage';
import { BatchSellReviewSelectorsIDs as IDs } from '../testIds';
import { TotalReceivedValue } from './TotalReceivedValue';
import { type BatchSellTokenData, formatQuoteDisplayValue, getFinalReviewQuoteData, sumReceived } from './tokenData';
import { useBatchSellQuoting } from './useBatchSellQuoting';
import { useBatchSellTokenData } from './useBatchSellTokenData';

const DEFAULT_PERCENT = 100;
const { BRIDGE } = RouteNames;
const { MODALS } = BRIDGE;

/** The amount of each selected token to sell, and what it brings. */
export function BatchSellReview() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const sale = useBatchSellTokenData();
  const { destToken, isLoading, sourceTokens, tokenDataByAssetId } = sale;
  const { askAgain } = useBatchSellQuoting(sale.requests);
  const amounts = useSelector(selectBatchSellSourceTokenAmounts);
  const slippages = useSelector(selectBatchSellTokenSlippages);
  const currency = useSelector(selectCurrentCurrency);
  const isOffline = useSelector(selectIsOffline);
  const [percents, setPercents] = useState<Record<string, number>>({});
  const percentOf = (token: BridgeToken) => percents[keyOf(token)] ?? DEFAULT_PERCENT;

  // biome-ignore lint/correctness/useExhaustiveDependencies: only changed rows, amounts or slippages need a new record.
  useEffect(() => {
    const ids = sourceTokens.map((token) => [token, getAssetIdOfBridgeToken(token) ?? ''] as const);
    const nextAmounts = Object.fromEntries(
      ids.map(([token, assetId]) => [assetId, amounts[assetId] ?? amountFor(token, percentOf(token))]),
    );
    const nextSlippages = Object.fromEntries(
      ids.map(([, assetId]) => [assetId, getBatchSellSlippage(slippages, assetId)]),
    );
    if (!isSameRecord(nextAmounts, amounts)) dispatch(setBatchSellSourceTokenAmounts(nextAmounts));
    if (!isSameRecord(nextSlippages, slippages)) dispatch(setBatchSellTokenSlippages(nextSlippages));
  }, [sourceTokens, amounts, slippages]);

  useRefreshSmartTransactionsLiveness(destToken?.chainId);
  useIsGasIncludedSTXSendBundleSupported(destToken?.chainId);
  useIsGasIncluded7702Supported(destToken?.chainId);

  const isExpired = useIsQuoteTooOld(sale);
  const sold = getFinalReviewQuoteData({ isLoading, sourceTokens, tokenDataByAssetId });
  const hasQuotes = sold.tokenData.some(({ quote }) => quote);
  const total = sumReceived(sold.tokenData, 'amount');
  const mustAskAgain = !isLoading && (sale.hasFailed || isExpired);
  const label = isOffline
    ? 'offline'
    : mustAskAgain
      ? 'refresh'
      : isLoading || hasQuotes
        ? 'review'
        : sale.requests.length > 0
          ? 'no_quotes'
          : 'next_none';

  const remove = (token: BridgeToken) => {
    dispatch(setBatchSellSourceTokens(sourceTokens.filter((one) => one !== token)));
    if (sourceTokens.length === 1) goBack();
  };
  const openSheet = (screen: (typeof MODALS)[keyof typeof MODALS], params?: object) =>
    navigate(MODALS.ROOT, { screen, params });

  return (
    <Screen
      testID={IDs.CONTAINER}
      title={strings('batch_sell.title')}
      onBack={goBack}
      footer={
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isLoading={isLoading && !isOffline}
          isDisabled={isOffline || !(mustAskAgain || hasQuotes)}
          onPress={() => {
            if (mustAskAgain) return askAgain();
            trackBatchSellQuotePageReviewClicked({
              batchSellSlippages: slippages,
              selectedTokens: sourceTokens,
              tokenData: tokenDataByAssetId,
            });
            openSheet(MODALS.BATCH_SELL_FINAL_REVIEW_MODAL);
          }}
          testID={IDs.REVIEW_BUTTON}
        >
          {strings(`batch_sell.${label}`, { count: 0 })}
        </Button>
      }
    >
      <Box twClassName="gap-1 pb-4">
        <Touchable
          accessibilityLabel={strings('batch_sell.details')}
          onPress={() => openSheet(MODALS.BATCH_SELL_QUOTE_DETAILS_MODAL)}
          testID={IDs.TOTAL_RECEIVED_INFO_BUTTON}
          style={tw('min-h-11 flex-row items-center gap-1 self-start')}
        >
          <Text color={TextColor.TextAlternative}>{strings('batch_sell.you_get')}</Text>
          <Icon name="Info" size={IconSize.Sm} color={IconColor.IconAlternative} />
        </Touchable>
        <TotalReceivedValue
          isLoading={isLoading}
          totalReceived={{
            formattedFiat: formatQuoteDisplayValue({ ...total, symbol: destToken?.symbol ?? '', currency }),
          }}
        />
        {destToken ? (
          <Box twClassName="flex-row pt-2">
            <SelectButton
              accessibilityLabel={strings('batch_sell.change_destination', { symbol: destToken.symbol })}
              onPress={() => openSheet(MODALS.BATCH_SELL_DESTINATION_TOKEN_SELECTOR_MODAL)}
              testID={IDs.DESTINATION_TOKEN_PILL}
            >
              {strings('batch_sell.into', { symbol: destToken.symbol })}
            </SelectButton>
          </Box>
        ) : null}
      </Box>
      {sourceTokens.map((token) => {
        const assetId = getAssetIdOfBridgeToken(token) ?? '';
        return (
          <Row
            key={keyOf(token)}
            token={token}
            data={tokenDataByAssetId[assetId]}
            amount={amounts[assetId]}
            percent={percentOf(token)}
            slippage={getBatchSellSlippage(slippages, assetId)}
            onPercent={(percent) => {
              setPercents({ ...percents, [keyOf(token)]: percent });
              dispatch(setBatchSellSourceTokenAmount({ assetId, amount: amountFor(token, percent) }));
            }}
            onCustomize={() =>
              assetId &&
              openSheet(MODALS.BATCH_SELL_DEFAULT_SLIPPAGE_MODAL, {
                sourceChainId: token.chainId,
                destChainId: destToken?.chainId,
                batchSellAssetId: assetId,
              })
            }
            onImpactInfo={() => openSheet(MODALS.BATCH_SELL_PRICE_IMPACT_INFO_MODAL)}
            onRemove={() => remove(token)}
          />
        );
      })}
    </Screen>
  );
}

const amountFor = ({ balance, decimals }: BridgeToken, percent: number): string =>
  takeShareOfBalance({ balance, percent, decimals }) ?? '0';

const isSameRecord = (left: object, right: object) => JSON.stringify(left) === JSON.stringify(right);

type RowProps = {
  token: BridgeToken;
  data: BatchSellTokenData | undefined;
  amount: string | undefined;
  percent: number;
  slippage: string | undefined;
  onPercent(percent: number): void;
  onCustomize(): void;
  onImpactInfo(): void;
  onRemove(): void;
};

function Row({ token, data, amount, percent, slippage, onPercent, onCustomize, onImpactInfo, onRemove }: RowProps) {
  const tw = useTailwind();
  const currency = useSelector(selectCurrentCurrency);
  const { address, chainId, image, symbol, name = symbol } = token;
  const isSold = Number(amount) > 0;
  const dest = data?.quote?.quote.dest;
  const received = dest && {
    amount: dest.normalizedAmount,
    valueInCurrency: dest.valueInCurrency,
    symbol: dest.asset?.symbol ?? '',
    currency,
  };
  const isWithout = isSold && !data?.isLoading && !data?.quote;
  return (
    <View testID={`${IDs.TOKEN_ROW}-${symbol}`} style={tw('border-t border-muted py-3')}>
      <Content
        avatar={<TokenAvatar address={address} chainId={chainId} name={name} image={image} />}
        title={symbol}
        description={formatQuoteDisplayValue({ amount: amount ?? '0', symbol, currency })}
        value={
          data?.isLoading ? (
            <Skeleton width={72} height={20} testID={IDs.TOKEN_AMOUNT_SKELETON} />
          ) : (
            received && formatQuoteDisplayValue(received)
          )
        }
        endAccessory={
          <ButtonIcon
            iconName="Close"
            accessibilityLabel={strings('batch_sell.remove', { symbol })}
            onPress={onRemove}
            testID={`${IDs.REMOVE_BUTTON}-${symbol}`}
          />
        }
      />
      <Slider
        value={percent}
        step={5}
        onDragEnd={onPercent}
        formatValue={formatPercent}
        accessibilityLabel={strings('batch_sell.share', { symbol })}
        testID={`${IDs.TOKEN_SLIDER}-${symbol}`}
      />
      <View style={tw('min-h-11 flex-row flex-wrap items-center justify-between gap-2')}>
        {isWithout || !isSold ? (
          <Text variant={TextVariant.BodySm} color={isWithout ? TextColor.WarningDefault : TextColor.TextAlternative}>
            {strings(isWithout ? 'batch_sell.no_quote' : 'batch_sell.nothing_sold')}
          </Text>
        ) : data?.stop ? (
          <Touchable
            accessibilityLabel={strings('batch_sell.about_impact', { symbol })}
            onPress={onImpactInfo}
            testID={`${IDs.HIGH_PRICE_IMPACT_TAG}-${symbol}`}
          >
            <Tag severity="danger" startIconName="Danger">
              {strings(data.stop === 'priceImpact' ? 'batch_sell.high_impact' : 'batch_sell.no_price')}
            </Tag>
          </Touchable>
        ) : (
          <View />
        )}
        <Touchable
          onPress={onCustomize}
          testID={`${IDs.CUSTOMIZE_BUTTON}-${symbol}`}
          style={tw('min-h-11 flex-row items-center gap-1')}
        >
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('batch_sell.slippage', { slippage: getSlippageDisplayValue(slippage) })}
          </Text>
          <Icon name="Edit" size={IconSize.Sm} color={IconColor.IconAlternative} />
        </Touchable>
      </View>
    </View>
  );
}
