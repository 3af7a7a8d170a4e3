import {
  BannerAlert,
  BottomSheet,
  type BottomSheetRef,
  Button,
  ButtonIcon,
  FontWeight,
  SectionDivider,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { formatPrice, MINIMUM_BET, PredictDismissalMethod, Side } from '@nembra/predict-controller';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { useKeyHeights } from '~/components/UI/AmountEntry';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { buildSettings } from '~/platform/build-settings';
import { GasFeeModalTransactionProvider } from '~/screens/Confirmations';
import { selectPredictWithAnyTokenEnabledFlag } from '~/selectors/featureFlagController/predict';
import { openHelpLink } from '~/util/openHelpLink';
import { MONEY_FLOWS } from '../entry/moneyFlows';
import type { PredictBuySheetParams } from '../entry/previewSheet';
import { usePredictOnItsWay } from '../money/usePredictOnItsWay';
import { PredictPicture } from '../parts/PredictPicture';
import { getBetName, getBetQuestion } from '../sports/labels';
import { PREDICT_ON_ITS_WAY_TEST_ID } from '../testIds';
import { BetKeypad, type BetKeypadRef, PredictQuickAmounts } from './BetAmount';
import { BuyActionButton } from './BuyActionButton';
import { BuyAmountSection } from './BuyAmountSection';
import {
  parseAnalyticsProperties,
  predictBuyPreviewDismissedViaBackRef,
  predictBuyPreviewSessionRef,
} from './buyPreviewMarkers';
import { FeeSummaryRow, PredictFeeBreakdownSheet } from './FeeSummary';
import { getBuyActionButtonState } from './getBuyActionButtonState';
import { inDollars } from './inDollars';
import { OrderRetrySheet } from './OrderRetrySheet';
import { OrderWaitNote } from './OrderWaitNote';
import { describePreviewError } from './orderErrors';
import { PredictBuyError } from './PredictBuyError';
import { PredictPayWithAnyTokenInfo } from './PredictPayWithAnyTokenInfo';
import { PredictPayWithRow } from './PredictPayWithRow';
import { tellOfFailedOrder } from './tellOfFailedOrder';
import { PredictBuyPreviewSelectorsIDs as ids } from './testIds';
import { usePredictBuyActions } from './useBuyActions';
import { type BuyFigures, useBuyFigures } from './useBuyFigures';
import { usePaymentOfBet } from './usePaymentOfBet';
import { usePaymentSelector } from './usePaymentSelector';
import { usePredictActiveOrder } from './usePredictActiveOrder';
import { usePredictBuyError } from './usePredictBuyError';

type Props = {
  params: PredictBuySheetParams;
  /** True if the sheet is a route of its own, not an overlay of the current screen. */
  isScreen?: boolean;
  /** Called after the sheet has closed. */
  onClosed: () => void;
};

/** Asks for the stake of a bet, shows its costs and possible payout, and places it. */
export function BuySheet(props: Props) {
  const { activeOrder } = usePredictActiveOrder();
  return (
    // An empty id, so that the sheet does not use the payment of another request.
    <GasFeeModalTransactionProvider transactionId={activeOrder?.transactionId ?? ''}>
      <BuyForm {...props} />
    </GasFeeModalTransactionProvider>
  );
}

function BuyForm({ params, isScreen = false, onClosed }: Props) {
  const tw = useTailwind();
  const { market, outcome, transactionActiveAbTests: activeAbTests } = params;
  const outcomeToken = { ...params.outcomeToken, title: getBetName(outcome, params.outcomeToken) };
  const canPayWithToken = useSelector(selectPredictWithAnyTokenEnabledFlag);
  const sheet = useRef<BottomSheetRef>(null);
  const keypad = useRef<BetKeypadRef>(null);
  const content = useRef<ScrollView>(null);
  const [text, setText] = useState('');
  const [value, setValue] = useState(0);
  const [isKeypadOpen, setKeypadOpen] = useState(true);
  const [showsFees, setShowsFees] = useState(false);
  const { isDepositing, isPlacingOrder, activeOrder, clearOrderError } = usePredictActiveOrder();
  const [isWaiting, setWaiting] = useState(false);
  const analyticsProperties = parseAnalyticsProperties(params);
  const question = getBetQuestion(market, outcome);

  const figures = useBuyFigures(params, text, { isPaused: isPlacingOrder });
  const { preview, obstacle, isPredictBalanceSelected, availableBalance } = figures;
  const payment = usePaymentOfBet(preview);
  const totalUsd = isPredictBalanceSelected ? figures.total : payment.totalUsd;
  const selector = usePaymentSelector();
  const onItsWay = usePredictOnItsWay();
  const actions = usePredictBuyActions({
    preview,
    endsAt: figures.endsAt,
    amountUsd: value,
    totalUsd,
    title: `${outcomeToken.title} · ${question}`,
    analyticsProperties,
    activeAbTests,
    isScreen,
    canPayWithToken,
    refreshPreview: figures.refreshPreview,
    onLateFailure: (error) => void tellOfFailedOrder(error, Side.BUY),
  });
  const isPlacing = actions.isConfirming || isPlacingOrder;
  const isTyping = isKeypadOpen && !isPlacing;
  const banner = usePredictBuyError({
    isConfirming: actions.isConfirming,
    failure: actions.failure,
    isBlocked: payment.blockingAlertMessage !== undefined,
    isSettling: payment.isSettling,
    sharePrice: figures.sharePrice,
    analyticsProperties,
  });

  useEffect(() => {
    predictBuyPreviewSessionRef.mountTimestamp = Date.now();
    predictBuyPreviewSessionRef.hadEnteredAmount = false;
  }, []);
  const close = () => sheet.current?.onCloseBottomSheet();
  // The order belongs to another account, or has already been placed.
  const isOver = actions.hasOwnerLeft || (isWaiting && !activeOrder);
  const closeNow = useEffectEvent(close);
  useEffect(() => {
    if (isOver) closeNow();
  }, [isOver]);

  const forgetFailure = () => {
    actions.clearFailure();
    if (activeOrder?.error) clearOrderError();
  };
  const enter = (amount: string) => {
    setText(amount);
    setValue(Number(amount) || 0);
    if (amount) predictBuyPreviewSessionRef.hadEnteredAmount = true;
    forgetFailure();
  };
  const place = async () => {
    const result = await actions.confirm();
    if (result?.status === 'success') close();
    if (result?.status === 'depositing') setWaiting(true);
  };
  const closeByButton = () => {
    predictBuyPreviewDismissedViaBackRef.current = true;
    const { hadEnteredAmount, mountTimestamp } = predictBuyPreviewSessionRef;
    if (!isScreen && !isPlacing) {
      EngineHolder.context.PredictController.trackBetslipDismissed({
        analyticsProperties,
        dismissalMethod: PredictDismissalMethod.BACK_BUTTON,
        hadEnteredAmount,
        timeOnScreenMs: Date.now() - mountTimestamp,
        activeAbTests,
      });
    }
    close();
  };

  const isPoor = isPredictBalanceSelected && !figures.isBalanceLoading && availableBalance < MINIMUM_BET;
  const isAddFundsMode = !canPayWithToken && isPoor && MONEY_FLOWS.deposit !== undefined;
  const isChangePaymentMode = canPayWithToken && obstacle === 'too_much';
  // This bet comes after the one in flight, and no second payment is made while the first can still pay for it.
  const needsPayment = !isPredictBalanceSelected || isChangePaymentMode || isAddFundsMode;
  const isNext = isPlacingOrder ? !actions.isConfirming && !isWaiting : needsPayment && !isPlacing;
  const isAfterOther = isNext && onItsWay !== undefined && onItsWay.kind !== 'deposit';
  const canPlaceBet = Boolean(preview) && !obstacle && !isPlacing && (isPredictBalanceSelected || payment.isReady);
  const state = getBuyActionButtonState({
    isPaymentSelectorNavigationLocked: selector.isLocked,
    isBannerActive: banner !== undefined && !obstacle && canPlaceBet,
    isChangePaymentMode,
    isAddFundsMode,
    isRetrying: isPlacing,
    hasPreview: Boolean(preview),
    canPlaceBet,
  });
  const act = isAddFundsMode
    ? () => void MONEY_FLOWS.deposit?.({ analyticsProperties })
    : isChangePaymentMode
      ? () => void selector.open()
      : () => void place();
  const error = describeObstacle(figures) ?? (isPredictBalanceSelected ? undefined : payment.blockingAlertMessage);
  // If only the balance can pay, the sheet just asks whether to buy at the new price.
  const asksAgain = !canPayWithToken && banner?.variant === 'price_changed';
  const { isShort } = useKeyHeights();
  const isEnlarged = useIsTextEnlarged();
  const quickAmounts = (
    <PredictQuickAmounts
      disabled={isPlacing}
      selected={value}
      onSelectAmount={(amount) => {
        enter(String(amount));
        setKeypadOpen(false);
      }}
    />
  );

  return (
    <>
      {canPayWithToken ? (
        <PredictPayWithAnyTokenInfo currentValue={value} preview={preview} shouldDeferRelaySetup={isPlacing} />
      ) : null}
      <BottomSheet
        ref={sheet}
        onClose={onClosed}
        accessibilityLabel={strings('predict.order.buy', { outcome: outcomeToken.title })}
        testID={ids.SHEET}
      >
        <View style={tw('flex-row items-center gap-3 px-6 pb-2 pt-3')}>
          <PredictPicture image={outcomeToken.image || outcome.image || market.image} />
          <View style={tw('flex-1')}>
            <Text fontWeight={FontWeight.Medium} numberOfLines={isEnlarged ? 2 : 1}>
              {strings('predict.order.buy', { outcome: outcomeToken.title })}
            </Text>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={2}>
              {question}
            </Text>
          </View>
          <ButtonIcon
            iconName="Close"
            accessibilityLabel={strings('predict.order.close')}
            onPress={closeByButton}
            testID={ids.CLOSE_BUTTON}
          />
        </View>
        <ScrollView
          ref={content}
          // On a small phone the banner is below the visible area, and the user would not notice the error.
          onContentSizeChange={() => banner && content.current?.scrollToEnd()}
          contentContainerStyle={tw('gap-4 px-6 pb-4')}
          showsVerticalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
        >
          <BuyAmountSection
            outcome={outcome}
            outcomeToken={outcomeToken}
            text={text}
            isActive={isTyping}
            figures={figures}
            totalUsd={totalUsd}
            onAmountPress={() => {
              if (!isPlacing) keypad.current?.handleAmountPress();
            }}
          />
          {isTyping ? null : quickAmounts}
          {isTyping ? null : (
            <View style={tw('gap-2')}>
              <SectionDivider />
              {canPayWithToken ? (
                <PredictPayWithRow onPress={isPlacing ? undefined : () => void selector.open()} />
              ) : null}
              <FeeSummaryRow
                disabled={false}
                total={value >= MINIMUM_BET ? (totalUsd ?? (error ? figures.total : undefined)) : 0}
                fees={totalUsd === undefined || !preview ? 0 : totalUsd - preview.maxAmountSpent}
                rewardsFeeAmountUsd={preview?.fees?.nembraFee ?? 0}
                handleFeesInfoPress={() => setShowsFees(true)}
              />
              {banner && !isScreen && !asksAgain ? (
                <BannerAlert
                  severity={banner.variant === 'price_changed' ? 'warning' : 'danger'}
                  title={banner.title}
                  description={banner.description}
                  testID={ids.BANNER}
                />
              ) : null}
              {/* Below the button, enlarged terms would leave no space for what can be lost. */}
              {isEnlarged ? <Disclaimer /> : null}
            </View>
          )}
        </ScrollView>
        {/* Outside the scroll view, so that every key and the button are visible on small phones too. */}
        <View style={tw('gap-2 px-6 pb-4 pt-2')}>
          {/* On a small phone or with enlarged text, these buttons leave their space to the stake once it is typed. */}
          {isTyping && !((isShort || isEnlarged) && value > 0) ? quickAmounts : null}
          <BetKeypad
            ref={keypad}
            isKeypadOpen={isTyping}
            currentValue={value}
            currentValueUSDString={text}
            setCurrentValue={setValue}
            setCurrentValueUSDString={enter}
            setIsKeypadOpen={setKeypadOpen}
          />
          {isTyping ? (
            <Button
              size="lg"
              isFullWidth
              isDisabled={!(value > 0)}
              onPress={() => setKeypadOpen(false)}
              testID={ids.DONE_BUTTON}
            >
              {strings('predict.order.done')}
            </Button>
          ) : (
            <>
              {isAfterOther ? (
                <Text
                  variant={TextVariant.BodySm}
                  aria-live="polite"
                  style={tw('text-center')}
                  testID={PREDICT_ON_ITS_WAY_TEST_ID}
                >
                  {onItsWay.text}
                </Text>
              ) : (
                <>
                  <PredictBuyError errorMessage={banner ? (isScreen ? banner.description : undefined) : error} />
                  <OrderWaitNote isPlacing={isPlacing} isDepositing={isDepositing} />
                  <BuyActionButton
                    outcomeToken={outcomeToken}
                    sharePrice={figures.sharePrice}
                    isPlacing={isPlacing}
                    {...state}
                    otherLabel={
                      isAddFundsMode
                        ? strings('predict.portfolio.add_funds')
                        : isChangePaymentMode
                          ? strings('predict.order.change_payment')
                          : undefined
                    }
                    onPress={act}
                  />
                </>
              )}
              {isEnlarged ? null : <Disclaimer />}
            </>
          )}
        </View>
      </BottomSheet>
      {asksAgain && banner ? (
        <OrderRetrySheet info={banner} isDisabled={!canPlaceBet} onRetry={() => void place()} onClose={forgetFailure} />
      ) : null}
      {showsFees && preview ? (
        <PredictFeeBreakdownSheet
          preview={preview}
          paymentCosts={isPredictBalanceSelected ? 0 : Math.max(0, (totalUsd ?? 0) - (figures.total ?? 0))}
          onClose={() => setShowsFees(false)}
        />
      ) : null}
    </>
  );
}

/** The reason why the bet cannot be placed with this stake. */
function describeObstacle(figures: BuyFigures): string | undefined {
  const { obstacle, previewError, maxBetAmount, isMostKnown, isPredictBalanceSelected } = figures;
  switch (obstacle) {
    case 'closed':
      return strings('predict.order.closed');
    case 'too_little':
      return strings('predict.order.at_least', { amount: formatPrice(MINIMUM_BET) });
    case 'too_much':
      // With another token, the costs of its payment are not known yet.
      return isPredictBalanceSelected && isMostKnown && maxBetAmount > 0
        ? strings('predict.order.at_most', { amount: inDollars(maxBetAmount) })
        : strings('predict.order.not_enough');
    case 'no_preview':
      return previewError && describePreviewError(previewError, Side.BUY);
    default:
      return undefined;
  }
}

function Disclaimer() {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row flex-wrap items-center justify-center gap-x-1')}>
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
        {strings('predict.consent_sheet.disclaimer')}
      </Text>
      <TextButton
        textProps={{ variant: TextVariant.BodyXs }}
        onPress={() => openHelpLink(buildSettings.polymarketTermsUrl)}
        testID={ids.TERMS_LINK}
      >
        {strings('predict.consent_sheet.learn_more')}
      </TextButton>
    </View>
  );
}
