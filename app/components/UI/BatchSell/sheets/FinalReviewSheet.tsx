import { type BridgeToken, RequestStatus, sumAmounts } from '@nembra/bridge-controller';
import {
  BannerAlert,
  type BottomSheetRef,
  Button,
  ButtonIcon,
  ButtonSize,
  Icon,
  IconColor,
  IconSize,
  KeyValueRow,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity, isUserRejection } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { isQuoteTooOld, useIsResting } from '~/components/UI/Bridge';
import { TokenAvatar } from '~/components/UI/Tokens';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useIsMounted } from '~/hooks/useIsMounted';
import { useIsTradeUnderWay } from '~/hooks/useIsTradeUnderWay';
import { useLatestBalance } from '~/hooks/useLatestBalance';
import { locale, strings } from '~/locales/i18n';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  selectBatchSellTokenSlippages,
  selectControllerFields,
  selectGasIncludedQuoteParams,
} from '~/selectors/bridge';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { isHardwareAccount } from '~/util/address';
import { describeObstacle } from '~/util/describeObstacle';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { getNativeSourceToken, isTradeBeingSubmitted } from '~/util/swaps';
import { trackBatchSellReviewModalSubmitted } from '../analytics';
import { submitBatchSell } from '../review/submitBatchSell';
import {
  formatOwnFeePercent,
  formatQuoteDisplayValue,
  getFinalReviewQuoteData,
  sumReceived,
} from '../review/tokenData';
import { useBatchSellTokenData } from '../review/useBatchSellTokenData';
import { keyOf } from '../select/tokens';
import { BatchSellFinalReviewModalSelectorsIDs as IDs } from '../testIds';

const MOST_AVATARS = 4;
const { BRIDGE, HOME_TABS } = RouteNames;
const { MODALS } = BRIDGE;
const BATCH_ROUTES: string[] = [BRIDGE.BATCH_SELL_REVIEW, BRIDGE.HARDWARE_STEPS, MODALS.BATCH_SELL_FINAL_REVIEW_MODAL];

/** The final review: the tokens sold, the proceeds, the cost, and the tokens that are kept. */
export function BatchSellFinalReviewModal() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference & { isFocused(): boolean }>();
  const sheet = useRef<BottomSheetRef>(null);
  const sale = useBatchSellTokenData();
  const { destToken, isLoading, isRefreshing, tokenDataByAssetId, walletAddress } = sale;
  const currency = useSelector(selectCurrentCurrency);
  const slippages = useSelector(selectBatchSellTokenSlippages);
  const [isExpanded, setIsExpanded] = useState(false);
  const [submission, setSubmission] = useState<{ isRunning: boolean; failure?: string }>({ isRunning: false });
  const isUnderWay = useIsTradeUnderWay();
  const isMounted = useIsMounted();

  const { sourceTokens, tokenData } = getFinalReviewQuoteData({
    isLoading,
    sourceTokens: sale.sourceTokens,
    tokenDataByAssetId,
  });
  const quotes = tokenData.flatMap(({ quote }) => quote ?? []);
  const symbol = destToken?.symbol ?? '';
  const fee = useBatchFee(quotes, walletAddress, symbol);
  const coin = destToken && getNativeSourceToken(destToken.chainId);
  const coins = useLatestBalance({ address: coin?.address, chainId: coin?.chainId, decimals: coin?.decimals });
  const isShortOfFee =
    fee.needsCoins &&
    coins !== undefined &&
    fee.amount !== undefined &&
    new BigNumber(coins.displayBalance).lt(fee.amount);

  const write = (kind: 'amount' | 'minimum') =>
    formatQuoteDisplayValue({ ...sumReceived(tokenData, kind, fee.taken), symbol, currency });
  const kept = sale.requests.flatMap(({ assetId }) => {
    const data = tokenDataByAssetId[assetId];
    return data?.isQuoteUnavailable ? data.tokenSymbol : [];
  });
  const warned = tokenData.filter(({ stop }) => stop).map(({ tokenSymbol }) => tokenSymbol);
  // The user confirms the minimum proceeds of all quotes together, so a change disables the button for a moment.
  const isResting = useIsResting(undefined, quotes.map(({ quote }) => quote.minDestTokenAmount).join());
  const isBusy = isLoading || isRefreshing || fee.isLoading || isResting || submission.isRunning;
  const [first] = sourceTokens;

  const sell = async () => {
    // If the quotes have expired, return to the screen below, which requests new ones.
    if (isQuoteTooOld(sale)) return sheet.current?.onCloseBottomSheet();
    // A second press may arrive before the sheet is redrawn.
    if (!walletAddress || isTradeBeingSubmitted()) return;
    setSubmission({ isRunning: true });
    trackBatchSellReviewModalSubmitted(
      { batchSellSlippages: slippages, selectedTokens: sourceTokens, tokenData: tokenDataByAssetId },
      fee.usd,
    );
    try {
      const hasLeft = await submitBatchSell({
        accountAddress: walletAddress,
        quotes,
        isStxEnabled: sale.isStxEnabled,
        isWatched: () => isMounted.current || isRouteOpen(BRIDGE.HARDWARE_STEPS),
      });
      // If the user has opened another screen meanwhile, stay there.
      const isHere = BATCH_ROUTES.includes(NavigationHolder.navigation?.getCurrentRoute()?.name ?? '');
      if (hasLeft && isHere) NavigationHolder.navigation?.navigate(HOME_TABS, undefined, { pop: true });
      setSubmission({ isRunning: false, failure: hasLeft ? undefined : strings('batch_sell.not_sent') });
    } catch (error) {
      const failure = isUserRejection(error) ? undefined : (describeObstacle(error) ?? strings('batch_sell.not_sent'));
      setSubmission({ isRunning: false, failure });
    }
  };

  return (
    <TitledSheet
      ref={sheet}
      title={strings('batch_sell.final_title')}
      goBack={() => goBackIfFocused(navigation)}
      closeButtonProps={{ testID: IDs.CLOSE_BUTTON }}
      testID={IDs.SHEET}
      footer={
        <>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
            {strings('batch_sell.disclaimer')}
          </Text>
          <Button
            size={ButtonSize.Lg}
            isFullWidth
            isDanger={warned.length > 0}
            isLoading={isBusy}
            isDisabled={quotes.length === 0 || isShortOfFee || (isUnderWay && !submission.isRunning)}
            onPress={sell}
            testID={IDs.SELL_ALL_BUTTON}
          >
            {isShortOfFee
              ? strings('batch_sell.not_enough_for_fee', { coin: coin?.symbol ?? '' })
              : warned.length > 0
                ? strings('batch_sell.sell_anyway')
                : quotes.length === 1
                  ? strings('batch_sell.sell_one', { symbol: first?.symbol ?? '' })
                  : strings('batch_sell.sell', { count: quotes.length })}
          </Button>
        </>
      }
    >
      <View style={tw('gap-1')}>
        <Touchable
          aria-expanded={isExpanded}
          accessibilityLabel={strings('batch_sell.show_tokens')}
          onPress={() => setIsExpanded(!isExpanded)}
          testID={IDs.YOU_SELL_TOGGLE_BUTTON}
        >
          <KeyValueRow
            testID={IDs.YOU_SELL_ROW}
            keyLabel={strings('batch_sell.you_sell')}
            valueStartAccessory={<SourceTokenAvatarStack sourceTokens={sourceTokens} />}
            value={strings('batch_sell.tokens', { count: sourceTokens.length })}
            valueEndAccessory={
              <Icon name={isExpanded ? 'ArrowUp' : 'ArrowDown'} size={IconSize.Sm} color={IconColor.IconAlternative} />
            }
          />
        </Touchable>
        {isExpanded
          ? tokenData.map(({ key, tokenSymbol, quote }) => (
              <KeyValueRow
                key={key}
                keyLabel={`${formatTokenQuantity(quote?.quote.src.normalizedAmount ?? 0, locale)} ${tokenSymbol}`}
                value={`${formatTokenQuantity(quote?.quote.dest.normalizedAmount ?? 0, locale)} ${symbol}`}
              />
            ))
          : null}
        <KeyValueRow keyLabel={strings('batch_sell.total')} value={write('amount')} />
        <KeyValueRow keyLabel={strings('batch_sell.minimum')} value={write('minimum')} />
        <KeyValueRow
          testID={IDs.NETWORK_FEE_ROW}
          keyLabel={strings('batch_sell.network_fee')}
          keyEndAccessory={
            <ButtonIcon
              iconName="Info"
              size="sm"
              iconProps={{ color: IconColor.IconAlternative }}
              accessibilityLabel={strings('batch_sell.fee_info')}
              onPress={() => navigation.navigate(MODALS.ROOT, { screen: MODALS.BATCH_SELL_NETWORK_FEE_INFO_MODAL })}
              testID={IDs.NETWORK_FEE_INFO_BUTTON}
            />
          }
          value={
            fee.isLoading ? <Skeleton width={72} height={20} testID={IDs.NETWORK_FEE_VALUES_SKELETON} /> : fee.text
          }
        />
        {quotes.length > 0 ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={IDs.NEMBRA_FEE_DISCLOSURE}>
            {strings('batch_sell.fee_disclosure', { percent: formatOwnFeePercent(quotes) })}
          </Text>
        ) : null}
        <View style={tw('gap-2 pt-2')}>
          {kept.length > 0 ? (
            <BannerAlert severity="info" description={strings('batch_sell.kept', { symbols: kept.join(', ') })} />
          ) : null}
          {warned.length > 0 ? (
            <BannerAlert severity="danger" description={strings('batch_sell.warned', { symbols: warned.join(', ') })} />
          ) : null}
          {submission.failure ? <BannerAlert severity="danger" description={submission.failure} /> : null}
        </View>
      </View>
    </TitledSheet>
  );
}

/** The icons of the first few tokens, overlapping. */
function SourceTokenAvatarStack({ sourceTokens }: { sourceTokens: readonly BridgeToken[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row')}>
      {sourceTokens.slice(0, MOST_AVATARS).map((token, index) => (
        <View
          key={keyOf(token)}
          style={index > 0 && { marginLeft: -12 }}
          testID={`${IDs.SOURCE_TOKEN_AVATAR}-${keyOf(token)}`}
        >
          <TokenAvatar
            address={token.address}
            chainId={token.chainId}
            name={token.name ?? token.symbol}
            image={token.image}
            size="sm"
            hasBadge={false}
          />
        </View>
      ))}
    </View>
  );
}

/** Finds out how the sale can be sent, and its network fee: in coins, or deducted from the proceeds. */
function useBatchFee(quotes: readonly Quote[], walletAddress: string | undefined, soldFor: string) {
  const { batchSellTrades: trades, batchSellTradesLoadingStatus: status } = useSelector(selectControllerFields);
  const currency = useSelector(selectCurrentCurrency);
  const gasParams = useSelector(selectGasIncludedQuoteParams);
  const key = quotes.map(({ quote }) => quote.requestId).join();
  // The store learns of this request a moment later. Until then, it would offer the trades of the earlier quotes.
  const { pending: isAsking } = useAsyncResult(async () => {
    if (!key || !walletAddress) return;
    const originals = quotes.map(({ original }) => original);
    // A hardware wallet cannot sign a smart account batch.
    const gasIncluded7702 = gasParams.gasIncluded7702 && !isHardwareAccount(walletAddress);
    const details = { walletAddress, ...gasParams, gasIncluded7702 };
    await EngineHolder.context.BridgeController.updateBatchSellTrades(originals, details);
  }, [key, walletAddress, gasParams]);

  const isLoading = key !== '' && (isAsking || status === RequestStatus.LOADING || status === null);
  const own = sumAmounts(...quotes.map(({ quote }) => quote.feeData.network));
  const { fee } = trades ?? {};
  const isSponsored = trades?.gasSponsored === true;
  const inToken = fee && {
    amount: new BigNumber(fee.amount).shiftedBy(-fee.asset.decimals).toFixed(),
    // The fee is deducted from the proceeds, so it has their symbol, whatever the service returns.
    symbol: soldFor,
  };
  return {
    isLoading,
    needsCoins: !isSponsored && !fee,
    amount: own?.normalizedAmount,
    taken: inToken?.amount,
    usd: own?.usd,
    text: isSponsored
      ? strings('batch_sell.fee_sponsored')
      : inToken
        ? `${formatTokenQuantity(inToken.amount, locale)} ${inToken.symbol}`
        : own
          ? formatQuoteDisplayValue({
              amount: own.normalizedAmount,
              valueInCurrency: own.valueInCurrency,
              symbol: own.asset?.symbol ?? '',
              currency,
            })
          : strings('batch_sell.fee_unknown'),
  };
}

type Quote = NonNullable<ReturnType<typeof getFinalReviewQuoteData>['tokenData'][number]['quote']>;
