import {
  BottomSheet,
  BottomSheetHeader,
  type BottomSheetRef,
  FontWeight,
  KeyValueRow,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';
import { formatCents, formatCurrencyValue, formatPercentage, formatPrice, Side } from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { HeroButton } from '~/component-library/components/Buttons/HeroButton';
import { useIsMounted } from '~/hooks/useIsMounted';
import { strings } from '~/locales/i18n';
import { getCashoutInfoText } from '~/util/predict';
import type { PredictSellSheetParams } from '../entry/previewSheet';
import { formatFunds, roundFunds } from '../parts/formatFunds';
import { PredictPicture } from '../parts/PredictPicture';
import { usePredictPositions } from '../portfolio/usePredictPositions';
import { predictOrderPreviewOptions } from '../queries/predictQueries';
import { getEvmAccountFromSelectedAccountGroup, usePredictAddress } from '../queries/selectedAccount';
import { parseAnalyticsProperties } from './buyPreviewMarkers';
import { OrderWaitNote } from './OrderWaitNote';
import { describePreviewError } from './orderErrors';
import { PredictBuyError } from './PredictBuyError';
import { describeFailedOrder, tellOfFailedOrder } from './tellOfFailedOrder';
import { PredictSellPreviewSelectorsIDs as ids, PREDICT_SELL_PREVIEW_TEST_IDS as skeletons } from './testIds';
import { usePredictTrading } from './usePredictTrading';
import { usePreviewError } from './usePreviewError';

const REFRESH_MS = 5_000;

/** Sells a whole position, and shows what it will bring. */
export function SellSheet({ params, onClosed }: { params: PredictSellSheetParams; onClosed: () => void }) {
  const tw = useTailwind();
  const oneLine = useOneLine();
  const { market, outcome, position, owner, entryPoint } = params;
  const sheet = useRef<BottomSheetRef>(null);
  const { placeOrder } = usePredictTrading();
  const isMounted = useIsMounted();
  const isBusy = useRef(false);
  const [isPlacing, setPlacing] = useState(false);
  const [failure, setFailure] = useState<string>();
  const query = useQuery({
    ...predictOrderPreviewOptions({
      marketId: market.id,
      outcomeId: outcome.id,
      outcomeTokenId: position.outcomeTokenId,
      side: Side.SELL,
      size: position.size,
      positionId: position.id,
    }),
    refetchInterval: isPlacing ? false : REFRESH_MS,
  });
  // Do not sell at an old price if the latest refresh has failed.
  const preview = query.isError && !isPlacing ? undefined : query.data;
  const previewError = usePreviewError(query);

  const address = usePredictAddress();
  const close = useEffectEvent(() => sheet.current?.onCloseBottomSheet());
  const { positions, isKnown } = usePredictPositions();
  // Another phone may have sold the shares, and the order has failed for that reason.
  const isSold = failure !== undefined && isKnown && !positions.some(({ id }) => id === position.id);
  const isOver = address !== owner || isSold;
  useEffect(() => {
    if (isOver) close();
  }, [isOver]);

  // After the venue's fee. The wallet charges none for a sale.
  const arrives = preview && roundFunds(Math.max(0, preview.minAmountReceived - (preview.fees?.marketFee ?? 0)));
  const gained = arrives === undefined ? undefined : arrives - position.initialValue;
  const percent = gained !== undefined && position.initialValue > 0 ? (gained / position.initialValue) * 100 : 0;

  async function cashOut() {
    // After a change of account the sheet takes a moment to close.
    if (!preview || isBusy.current || getEvmAccountFromSelectedAccountGroup()?.address !== owner) return;
    isBusy.current = true;
    setPlacing(true);
    setFailure(undefined);
    const outcomeToken = outcome.tokens.find(({ id }) => id === position.outcomeTokenId);
    const analyticsProperties = outcomeToken && parseAnalyticsProperties({ market, outcomeToken, entryPoint });
    const result = await placeOrder({ preview, analyticsProperties });
    // The venue may have refused the price, which must not be offered again.
    if (result.status === 'error' && isMounted.current) await query.refetch();
    isBusy.current = false;
    if (!isMounted.current) {
      if (result.status === 'error') void tellOfFailedOrder(result.error, Side.SELL);
      return;
    }
    setPlacing(false);
    if (result.status === 'error') setFailure(result.error);
    else sheet.current?.onCloseBottomSheet();
  }

  const message = failure
    ? describeFailedOrder(failure, Side.SELL)
    : previewError && !preview
      ? describePreviewError(previewError, Side.SELL)
      : undefined;
  return (
    <BottomSheet
      ref={sheet}
      isScrollable
      onClose={onClosed}
      accessibilityLabel={strings('predict.positions.cash_out')}
      testID={ids.SHEET}
    >
      <BottomSheetHeader onClose={() => sheet.current?.onCloseBottomSheet()}>
        {strings('predict.positions.cash_out')}
      </BottomSheetHeader>
      <View style={tw('items-center gap-2 px-6 py-6')}>
        {arrives === undefined ? (
          <Skeleton width={200} height={74} testID={skeletons.VALUE_SKELETON} />
        ) : (
          <Text
            style={{ fontSize: 64, lineHeight: 74 }}
            fontWeight={FontWeight.Medium}
            numberOfLines={1}
            adjustsFontSizeToFit
            maxFontSizeMultiplier={1}
            testID={ids.VALUE}
          >
            {formatFunds(arrives)}
          </Text>
        )}
        {gained === undefined ? (
          <Skeleton width={120} height={24} testID={skeletons.PNL_SKELETON} />
        ) : (
          <Text fontWeight={FontWeight.Bold} color={gained >= 0 ? TextColor.SuccessDefault : TextColor.ErrorDefault}>
            {`${formatCurrencyValue(gained, { showSign: true })} (${formatPercentage(percent)})`}
          </Text>
        )}
      </View>
      <View style={tw('gap-4 border-t border-muted px-6 pt-4')}>
        <View style={tw('flex-row items-center gap-4')}>
          <PredictPicture image={position.icon} />
          <View style={tw('flex-1')}>
            <Text numberOfLines={oneLine && 2}>{position.title}</Text>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={oneLine && 2}>
              {getCashoutInfoText({
                initialValue: position.initialValue,
                avgPrice: position.avgPrice,
                outcomeSideText: position.outcome,
                outcomeGroupTitle: outcome.groupItemTitle || undefined,
              })}
            </Text>
          </View>
          {preview ? (
            <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
              {formatCents(preview.sharePrice)}
            </Text>
          ) : (
            <Skeleton width={48} height={20} testID={skeletons.PRICE_SKELETON} />
          )}
        </View>
        {preview?.fees?.marketFee ? (
          <KeyValueRow
            keyLabel={strings('predict.fees.market')}
            value={formatPrice(preview.fees.marketFee, { minimumDecimals: 2 })}
          />
        ) : null}
        <PredictBuyError errorMessage={message} />
        <View style={tw('justify-center gap-2 pb-4')}>
          <OrderWaitNote isPlacing={isPlacing} />
          <HeroButton
            isLoading={isPlacing}
            isDisabled={!preview || isPlacing}
            onPress={() => void cashOut()}
            testID={ids.CASH_OUT_BUTTON}
          >
            {strings('predict.positions.cash_out')}
          </HeroButton>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={tw('text-center')}>
            {strings('predict.order.cash_out_info')}
          </Text>
        </View>
      </View>
    </BottomSheet>
  );
}
