import { type BridgeQuote, listTradeSteps } from '@nembra/bridge-controller';
import { withTimeLimit } from '@nembra/controller-host';
import { toast } from '@nembra/design-system';
import { isNonEvmChainId, isUserRejection } from '@nembra/primitives';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { incrementBridgeBalanceRefreshKey, setSourceAmount } from '~/actions/bridge';
import { closeHardwareSteps, submitOnDevice } from '~/components/UI/HardwareSteps';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import {
  hidePostTradeNotificationSurface,
  showPostTradeNotificationSurface,
  withPostTradeNotificationSuppression,
} from '~/core/Swaps';
import { readLatestBalance } from '~/hooks/useLatestBalance';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  selectBridgeFeatureFlags,
  selectBridgeQuotes,
  selectDestToken,
  selectSelectedQuoteRequestId,
  selectSourceAmount,
  selectSourceToken,
  selectSourceWalletAddress,
} from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { isDeepEqual } from '~/util/isDeepEqual';
import { AppLogger } from '~/util/logger';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';
import { getAllRouteValues } from '~/util/navigation/navUtils';
import { getQuoteRefreshRate, submitTradeOnce } from '~/util/swaps';
import type { PostTradeParams } from '../postTrade/types';
import { selectAreQuotesCurrent, selectTradeRequest } from '../quote/tradeRequest';
import { findCoinShortage } from '../quote/useBridgeQuoteData';
import { isQuoteTooOld } from '../quote/useIsQuoteTooOld';
import { requestQuotes } from '../quote/useQuoteRequests';
import { describeSubmitError } from './describeSubmitError';
import { type BridgeSubmission, useBridgeTxSubmit } from './useBridgeTxSubmit';

type Confirmation = Omit<BridgeSubmission, 'quoteResponse'> & {
  /** The quote that the user was looking at when they pressed. */
  shownQuote: BridgeQuote | undefined;
};

const PATIENCE_MS = 3 * SECOND;
const { BRIDGE } = RouteNames;
const BRIDGE_ROUTES = getAllRouteValues(BRIDGE);

/**
 * The one way in which the swap screen and its warning sheets send a trade. Only the quote that was pressed leaves, and
 * only while it still answers what the inputs say.
 */
export function useConfirmTrade() {
  const store = useStore<RootState>();
  const dispatch = useDispatch();
  const { submitBridgeTx } = useBridgeTxSubmit();
  // As they stand at the press. While the trade is checked other quotes may come, to which nobody has agreed.
  const shownRequest = useSelector(selectTradeRequest);
  const shownChoice = useSelector(selectSelectedQuoteRequestId);
  const shownAge = useSelector(selectQuoteAge, isDeepEqual);

  return async function confirmTrade({ shownQuote, ...submission }: Confirmation): Promise<void> {
    await submitTradeOnce(async () => {
      // Money may have left while a sheet stood open.
      if (await exceedsBalance(store.getState(), shownQuote)) {
        const symbol = selectSourceToken(store.getState())?.symbol ?? '';
        const description = strings('bridge.obstacle.no_funds', { symbol });
        toast({ title: strings('bridge.submit_failed'), description, severity: 'danger' });
        dispatch(incrementBridgeBalanceRefreshKey());
        return;
      }
      const state = store.getState();
      // What is learnt of the token takes the choice of a quote back; only another choice speaks against the one pressed.
      const choice = selectSelectedQuoteRequestId(state) ?? shownChoice;
      const isSameTrade = choice === shownChoice && isDeepEqual(selectTradeRequest(state), shownRequest);
      // A lock drops the quotes: what was pressed before it must not leave after the next unlock.
      const isStillWanted = isSameTrade && EngineHolder.isUnlocked && selectAreQuotesCurrent(state);
      const isTooOld = isQuoteTooOld(shownAge);
      if (!shownQuote || !isStillWanted || isTooOld) {
        const description = strings(isTooOld ? 'bridge.quote_expired' : 'bridge.submit_error.other');
        toast({ title: strings('bridge.submit_failed'), description, severity: 'danger' });
        return;
      }
      const trade: PostTradeParams = {
        sourceToken: selectSourceToken(state),
        destToken: selectDestToken(state),
        sourceAmount: selectSourceAmount(state),
        destAmount: shownQuote.toTokenAmount?.amount,
        location: submission.location,
      };
      // The button tells of the approval and of the trade, until the sheet does.
      showPostTradeNotificationSurface();
      try {
        const fromAddress = selectSourceWalletAddress(state);
        const send = () => submitBridgeTx({ ...submission, quoteResponse: shownQuote });
        const submit = () =>
          fromAddress && isHardwareAccount(fromAddress)
            ? submitOnDevice({ fromAddress, steps: listTradeSteps([shownQuote]), submit: send })
            : send();
        const { id, hash } = await withPostTradeNotificationSuppression(submit);
        dispatch(setSourceAmount(undefined));
        dispatch(incrementBridgeBalanceRefreshKey());
        // Whoever has left, or has locked the wallet, is told by a notice.
        const isWatched = BRIDGE_ROUTES.includes(NavigationHolder.navigation?.getCurrentRoute()?.name ?? '');
        closeHardwareSteps();
        if (isWatched) {
          const params = { ...trade, transactionMetaId: id, transactionHash: hash };
          NavigationHolder.navigation?.navigate(BRIDGE.MODALS.ROOT, {
            screen: BRIDGE.MODALS.POST_TRADE_MODAL,
            params,
          });
        }
      } catch (error) {
        // Who refuses on the device that signs knows it, and what the device could not do stands on its sheet.
        if (!isUserRejection(error)) {
          AppLogger.error(error, { message: 'A trade was not sent' });
          toast({ ...describeSubmitError(error), severity: 'danger' });
        }
        // What was typed stays, and the next try needs another quote.
        if (isRouteOpen(BRIDGE.BRIDGE_VIEW)) requestQuotes(store.getState());
      } finally {
        hidePostTradeNotificationSurface();
      }
    });
  };
}

/** False also while the chain does not answer: then it is the submission that fails. */
async function exceedsBalance(state: RootState, quote: BridgeQuote | undefined): Promise<boolean> {
  const [sourceToken, account] = [selectSourceToken(state), selectSourceWalletAddress(state)];
  const amount = quote?.quote.src.amount;
  if (!sourceToken || !account || !amount || isNonEvmChainId(sourceToken.chainId)) return false;
  const reading = readLatestBalance(account, sourceToken.address, sourceToken.chainId).catch(() => null);
  const balance = await withTimeLimit(reading, PATIENCE_MS, () => null);
  if (balance === null) return false;
  const sale = { sourceToken, amount, balance: BigInt(balance), activeQuote: quote };
  return BigInt(amount) > sale.balance || findCoinShortage(sale) !== undefined;
}

function selectQuoteAge(state: RootState) {
  const { isQuoteGoingToRefresh, quotesLastFetchedMs } = selectBridgeQuotes(state);
  const refreshRateMs = getQuoteRefreshRate(selectBridgeFeatureFlags(state), selectSourceToken(state));
  return { lastFetchedMs: quotesLastFetchedMs, refreshRateMs, isGoingToRefresh: isQuoteGoingToRefresh };
}
