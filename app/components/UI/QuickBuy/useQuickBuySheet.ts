import { type BridgeToken, isSolanaChainId } from '@nembra/bridge-controller';
import { formatChainIdToCaip, isUserRejection } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { useIsResting } from '~/components/UI/Bridge';
import { KestlyticsEvents } from '~/core/Analytics';
import { useIsGasIncluded7702Supported, useIsGasIncludedSTXSendBundleSupported } from '~/hooks/useGasIncludedSupport';
import { useHasSufficientGas } from '~/hooks/useHasSufficientGas';
import { useIsMounted } from '~/hooks/useIsMounted';
import { useIsTradeUnderWay } from '~/hooks/useIsTradeUnderWay';
import { useLatestBalance } from '~/hooks/useLatestBalance';
import { useRefreshSmartTransactionsLiveness } from '~/hooks/useRefreshSmartTransactionsLiveness';
import { selectSelectedAccountGroupId, selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectBridgeFeatureFlags, selectGasIncludedQuoteParams } from '~/selectors/bridge';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectShouldUseSmartTransaction } from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { type AnalyticsEventDefinition, useAnalytics } from '~/util/analytics';
import { ImpactMoment, playImpact } from '~/util/haptics';
import {
  buildQuoteRequest,
  findTradeStop,
  getNativeFee,
  getPriceImpactThresholds,
  isQuoteNetworkFeeUnavailable,
  type TradeStop,
} from '~/util/swaps';
import { useQuickAmounts } from './amounts/useQuickAmounts';
import { useTradeAmount } from './amounts/useTradeAmount';
import { getQuickBuyFeatureId } from './quotes/getQuickBuyFeatureId';
import { useQuickBuyQuotes } from './quotes/useQuickBuyQuotes';
import { selectDefaultReceiveToken, selectDefaultSourceToken } from './tokens/defaults';
import { getTokenKey, isBridgeTokenNative } from './tokens/identity';
import { useTargetToken } from './tokens/useTargetToken';
import { useTokenPrice } from './tokens/useTokenPrice';
import { useTokenVerdict } from './tokens/useTokenVerdict';
import { resolveLiveTokenBalance, usePayWithTokens, useReceiveTokens } from './tokens/useTradeTokens';
import {
  buildQuickBuySharedAnalyticsProperties,
  QuickBuyEventProperties as Properties,
  QuickBuyEventValues as Values,
} from './trade/analytics';
import { submitQuickBuy } from './trade/submitQuickBuy';
import type { QuickBuyFeatures, QuickBuyParams, QuickBuyScreen, TradeMode } from './types';

/** Why the trade cannot be sent now. The button shows it. */
export type QuickBuyProblem =
  | 'offline'
  | 'unknown_token'
  | 'nothing_held'
  | 'no_amount'
  | 'not_enough'
  | 'hardware'
  | 'failed'
  | 'no_quotes'
  | 'no_fee'
  | 'not_enough_for_fee'
  | 'under_way'
  | 'refused';

type SheetOptions = QuickBuyParams & { features: QuickBuyFeatures; onClose(): void };

export function useQuickBuySheet({
  target: wanted,
  features,
  analyticsContext,
  tradeMode: firstMode,
  onClose,
}: SheetOptions) {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const [tradeMode, setTradeMode] = useState<TradeMode>(firstMode ?? features.tradeModes[0] ?? 'buy');
  const [activeScreen, setActiveScreen] = useState<QuickBuyScreen>('amount');
  const [otherKeys, setOtherKeys] = useState<Partial<Record<TradeMode, string>>>({});
  const [slippage, setSlippage] = useState<string>();
  const [selectedQuoteId, selectQuote] = useState<string>();
  const [isTyping, setIsTyping] = useState(false);
  const [slippageSheet, setSlippageSheet] = useState<'open'>();
  const [reserve, setReserve] = useState<string>();
  const [submission, setSubmission] = useState<{ isRunning: boolean; error?: unknown }>({ isRunning: false });
  const isMounted = useIsMounted();
  const isSending = useRef(false);
  const hasLeft = useRef(false);
  const isBuying = tradeMode === 'buy';

  const { targetToken, isLookingUp } = useTargetToken(wanted);
  const target = targetToken ? { ...wanted, tokenSymbol: targetToken.symbol } : wanted;
  const payWithTokens = usePayWithTokens(targetToken);
  const receiveTokens = useReceiveTokens(targetToken);
  const otherTokens = isBuying ? payWithTokens : receiveTokens;
  const chosen = otherTokens.find((token) => getTokenKey(token) === otherKeys[tradeMode]);
  const otherToken =
    chosen ??
    (isBuying
      ? selectDefaultSourceToken(payWithTokens, targetToken?.chainId, targetToken)
      : selectDefaultReceiveToken(receiveTokens, targetToken));
  const sourceToken = isBuying ? otherToken : targetToken;
  const destToken = isBuying ? targetToken : otherToken;

  const account = useAccountAddress(sourceToken);
  const recipient = useAccountAddress(destToken);
  const isHardware = account !== undefined && isHardwareAccount(account);
  const isHardwareSolanaBlocked = isHardware && isSolanaChainId(sourceToken?.chainId);
  // An imported account exists only on one kind of chain.
  const lacksRecipient = destToken !== undefined && !recipient;
  const sourceBalance = useLatestBalance({
    address: sourceToken?.address,
    chainId: sourceToken?.chainId,
    decimals: sourceToken?.decimals,
    balance: sourceToken?.balance,
  });
  const balance = sourceBalance?.displayBalance ?? resolveLiveTokenBalance(sourceToken, payWithTokens)?.balance;
  const fiatRate = useTokenPrice(sourceToken);
  const isCoin = sourceToken !== undefined && isBridgeTokenNative(sourceToken);
  const amount = useTradeAmount({ sourceToken, fiatRate, balance, reserve: isCoin ? reserve : undefined });
  const { sourceAmount } = amount;

  // An amount entered for one account must not be paid from another.
  const selectedId = useSelector(selectSelectedAccountGroupId);
  const [enteredFor, setEnteredFor] = useState(selectedId);
  if (selectedId !== enteredFor) {
    setEnteredFor(selectedId);
    selectQuote(undefined);
    setReserve(undefined);
    setActiveScreen('amount');
    amount.clear();
  }

  useIsGasIncludedSTXSendBundleSupported(sourceToken?.chainId);
  useIsGasIncluded7702Supported(sourceToken?.chainId);
  useRefreshSmartTransactionsLiveness(sourceToken?.chainId);
  const { gasIncluded, gasIncluded7702 } = useSelector(selectGasIncludedQuoteParams);
  const isStxEnabled = useSelector((state: RootState) => selectShouldUseSmartTransaction(state, sourceToken?.chainId));
  const isOffline = useSelector(selectIsOffline);
  const isOtherUnderWay = useIsTradeUnderWay() && !submission.isRunning;
  const isOver = balance !== undefined && sourceAmount !== undefined && new BigNumber(sourceAmount).gt(balance);

  const canAsk = !isOver && !isOffline && !isHardwareSolanaBlocked && !lacksRecipient && balance !== undefined;
  const request = useMemo(
    () =>
      sourceToken && destToken && account && canAsk
        ? buildQuoteRequest({
            sourceToken,
            destToken,
            sourceTokenAmount: sourceAmount,
            slippage,
            walletAddress: account,
            destAddress: recipient,
            gasIncluded,
            gasIncluded7702: gasIncluded7702 && !isHardware,
          })
        : null,
    [
      sourceToken,
      destToken,
      account,
      recipient,
      canAsk,
      sourceAmount,
      slippage,
      gasIncluded,
      gasIncluded7702,
      isHardware,
    ],
  );
  const featureId = getQuickBuyFeatureId(analyticsContext?.source);
  const quoting = useQuickBuyQuotes({ request, featureId, selectedQuoteId, isSubmitting: submission.isRunning });
  const { activeQuote } = quoting;

  // A maximum amount of the native coin leaves the fee, which is only known from a quote.
  const fee = isCoin ? getNativeFee(activeQuote) : undefined;
  const isPaidFor =
    activeQuote?.quote.gasIncluded || activeQuote?.quote.gasIncluded7702 || activeQuote?.quote.gasSponsored;
  const needed = fee && !isPaidFor ? new BigNumber(fee).times(FEE_MARGIN).toFixed() : undefined;
  useEffect(() => {
    if (needed) setReserve((known) => (new BigNumber(known ?? 0).gte(needed) ? known : needed));
  }, [needed]);

  const hasGas = useHasSufficientGas({ quote: activeQuote });
  const isShortOfFee =
    hasGas === false ||
    (needed !== undefined && sourceAmount !== undefined && new BigNumber(sourceAmount).plus(needed).gt(balance ?? 0));
  const verdict = useTokenVerdict(destToken);
  const thresholds = getPriceImpactThresholds(useSelector(selectBridgeFeatureFlags));
  const findStop = (answered?: TradeStop) =>
    findTradeStop({ quote: activeQuote, destToken: { securityData: { type: verdict.type } }, thresholds }, answered);
  const [stop, setStop] = useState<TradeStop>();

  const findProblem = (): QuickBuyProblem | undefined => {
    if (isOffline) return 'offline';
    if (!targetToken) return isLookingUp ? undefined : 'unknown_token';
    if (!otherToken || (!isBuying && balance !== undefined && !Number(balance))) return 'nothing_held';
    if (isHardwareSolanaBlocked || lacksRecipient) return 'hardware';
    // A share of the balance is nothing if all of it is needed for the fee.
    if (!Number(sourceAmount)) return reserve && amount.percent !== undefined ? 'not_enough_for_fee' : 'no_amount';
    if (isOver) return 'not_enough';
    if (isOtherUnderWay) return 'under_way';
    if (quoting.hasFailed) return 'failed';
    if (quoting.isLoading) return undefined;
    if (!activeQuote) return 'no_quotes';
    if (isQuoteNetworkFeeUnavailable(activeQuote)) return 'no_fee';
    if (isShortOfFee) return 'not_enough_for_fee';
    return !features.highPriceImpactModal && findStop() ? 'refused' : undefined;
  };
  const problem = findProblem();
  const isResting = useIsResting(activeQuote ?? undefined, `${tradeMode} ${activeScreen}`);
  const isBusy =
    submission.isRunning ||
    (!problem && (isLookingUp || quoting.isLoading || quoting.isRefreshing || isResting || verdict.isPending));
  const canConfirm = !problem && !isBusy && !quoting.isExpired && activeQuote !== null;

  const shared = () => ({
    ...buildQuickBuySharedAnalyticsProperties(analyticsContext),
    [Properties.TRADE_TYPE]: isBuying ? Values.TRADE_TYPE.BUY : Values.TRADE_TYPE.SELL,
    [Properties.ASSET_NAME]: target.tokenSymbol,
    [Properties.CAIP19]: targetToken?.assetId,
  });
  const track = (event: AnalyticsEventDefinition, properties?: Record<string, unknown>) =>
    trackEvent(
      createEventBuilder(event)
        .addProperties({ ...shared(), ...properties })
        .build(),
    );
  const trackOpened = useEffectEvent(() => track(KestlyticsEvents.QUICK_BUY_OPENED));
  const trackDismissed = useEffectEvent(() => {
    if (hasLeft.current) return;
    const { AMOUNT_SELECTION, CONFIRMATION, TOKEN_DETAIL } = Values.DISMISS_STAGE;
    const stage = activeScreen === 'priceImpactConfirm' ? CONFIRMATION : sourceAmount ? AMOUNT_SELECTION : TOKEN_DETAIL;
    track(KestlyticsEvents.QUICK_BUY_DISMISSED, { [Properties.DISMISS_STAGE]: stage });
  });
  useEffect(() => {
    trackOpened();
    return () => trackDismissed();
  }, []);
  const trackInteraction = (type: string, properties: Record<string, unknown>) =>
    track(KestlyticsEvents.QUICK_BUY_INTERACTED, { [Properties.INTERACTION_TYPE]: type, ...properties });

  const submit = async () => {
    // A second press may arrive before the screen is redrawn.
    if (!activeQuote || !account || isSending.current) return;
    isSending.current = true;
    hasLeft.current = true;
    setSubmission({ isRunning: true });
    void playImpact(ImpactMoment.PrimaryCTA);
    const properties = {
      ...shared(),
      [Properties.AMOUNT_TOKEN]: sourceAmount,
      [Properties.AMOUNT_USD]: activeQuote.sentAmount?.usd,
      [isBuying ? Properties.PAY_WITH_TOKEN : Properties.RECEIVE_TOKEN]: otherToken?.symbol,
      [Properties.SLIPPAGE]: slippage,
    };
    const error = await submitQuickBuy({
      quote: activeQuote,
      accountAddress: account,
      isStxEnabled,
      tokenSecurityTypeDestination: verdict.type ?? null,
      trade: { mode: tradeMode, symbol: target.tokenSymbol, startTime: Date.now(), properties },
      // If the sheet has been closed, a toast reports the result.
      isWatched: () => isMounted.current,
    });
    isSending.current = false;
    if (!isMounted.current) return;
    setSubmission({ isRunning: false, error: isUserRejection(error) ? undefined : error });
    setActiveScreen('amount');
    if (error === undefined) onClose();
    // A quote that could not be sent is unlikely to work later.
    else quoting.refresh();
  };

  /** Shows the necessary warnings one after another, then sends the quote on the screen. */
  const confirm = async (answered?: TradeStop) => {
    if (!canConfirm) return;
    // Timers stop while the app is in the background, so the screen may show an outdated quote.
    if (!quoting.isFresh()) return quoting.refresh();
    const next = findStop(answered);
    setStop(next);
    if (next) setActiveScreen('priceImpactConfirm');
    else await submit();
  };

  return {
    target,
    targetToken,
    features,
    tradeMode,
    changeTradeMode(mode: TradeMode) {
      if (mode === tradeMode) return;
      setTradeMode(mode);
      selectQuote(undefined);
      setReserve(undefined);
      amount.clear();
    },
    activeScreen,
    openScreen: setActiveScreen,
    goBack: () => setActiveScreen('amount'),
    onClose,
    sourceToken,
    destToken,
    otherToken,
    otherTokens,
    chooseOtherToken(token: BridgeToken) {
      const { INTERACTION_TYPE } = Values;
      const previous = otherToken?.symbol;
      trackInteraction(
        isBuying ? INTERACTION_TYPE.PAY_WITH_SELECTED : INTERACTION_TYPE.RECEIVE_TOKEN_SELECTED,
        isBuying
          ? { [Properties.PREVIOUS_PAY_WITH_TOKEN]: previous, [Properties.PAY_WITH_TOKEN]: token.symbol }
          : { [Properties.PREVIOUS_RECEIVE_TOKEN]: previous, [Properties.RECEIVE_TOKEN]: token.symbol },
      );
      setOtherKeys({ ...otherKeys, [tradeMode]: getTokenKey(token) });
      selectQuote(undefined);
      setReserve(undefined);
      setActiveScreen('amount');
    },
    balance,
    fiatRate,
    amount,
    /** Whether the keypad is open. */
    isTyping,
    setIsTyping,
    quickAmounts: useQuickAmounts(),
    slippage,
    slippageSheet,
    openSlippage: () => setSlippageSheet('open'),
    closeSlippage: () => setSlippageSheet(undefined),
    changeSlippage(next: string) {
      trackInteraction(Values.INTERACTION_TYPE.SLIPPAGE_CHANGED, {
        [Properties.PREVIOUS_SLIPPAGE]: slippage,
        [Properties.SLIPPAGE]: next,
      });
      setSlippage(next);
    },
    quoting,
    activeQuote,
    chooseQuote(requestId: string) {
      const index = quoting.quotes.findIndex(({ quote }) => quote.requestId === requestId);
      trackInteraction(Values.INTERACTION_TYPE.QUOTE_SELECTED, {
        [Properties.QUOTE_INDEX]: index,
        [Properties.QUOTE_COUNT]: quoting.quotes.length,
      });
      selectQuote(requestId);
      setActiveScreen('quoteDetails');
    },
    verdict,
    stop,
    problem,
    isBusy,
    canConfirm,
    confirm,
    isSubmitting: submission.isRunning,
    submissionError: submission.error,
    isHardwareSolanaBlocked,
  };
}

export type QuickBuySheet = ReturnType<typeof useQuickBuySheet>;

/** A quote contains the probable fee, but the chain requires the highest possible one. */
const FEE_MARGIN = 4;

function useAccountAddress(token: BridgeToken | undefined): string | undefined {
  const findAccount = useSelector(selectSelectedInternalAccountByScope);
  return token && findAccount(formatChainIdToCaip(token.chainId))?.address;
}
