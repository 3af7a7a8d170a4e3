import { type BridgeQuote, listTradeSteps } from '@nembra/bridge-controller';
import { withTimeLimit } from '@nembra/controller-host';
import { dismissToast, toast } from '@nembra/design-system';
import { formatChainIdToCaip, isNonEvmChainId, isUserRejection } from '@nembra/primitives';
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
import { untilUnlocked } from '~/util/untilUnlocked';
import type { PostTradeParams } from '../postTrade/types';
import { selectAreQuotesCurrent, selectTradeRequest } from '../quote/tradeRequest';
import { findCoinShortage } from '../quote/useBridgeQuoteData';
import { isQuoteTooOld } from '../quote/useIsQuoteTooOld';
import { requestQuotes } from '../quote/useQuoteRequests';
import { describeSubmitError } from './describeSubmitError';
import { type BridgeSubmission, useBridgeTxSubmit } from './useBridgeTxSubmit';

type Confirmation = Omit<BridgeSubmission, 'quoteResponse'> & {
  /** The quote that was visible when the user pressed the button. */
  shownQuote: BridgeQuote | undefined;
};

const PATIENCE_MS = 3 * SECOND;
/** The reason why a trade was not sent has up to 30 words, and decides whether the user tries again. */
const REASON_VISIBLE_MS = 12 * SECOND;
const { BRIDGE } = RouteNames;
const BRIDGE_ROUTES = getAllRouteValues(BRIDGE);

/**
 * Submits a trade; the swap screen and its warning sheets must both use this. It sends exactly the quote that the user
 * saw, and only if it still matches the inputs.
 */
export function useConfirmTrade() {
  const store = useStore<RootState>();
  const dispatch = useDispatch();
  const { submitBridgeTx } = useBridgeTxSubmit();
  // Captured at the press, because other quotes may arrive during the checks, and the user has not agreed to those.
  const shownRequest = useSelector(selectTradeRequest);
  const shownChoice = useSelector(selectSelectedQuoteRequestId);
  const shownAge = useSelector(selectQuoteAge, isDeepEqual);

  return async function confirmTrade({ shownQuote, ...submission }: Confirmation): Promise<void> {
    await submitTradeOnce(async () => {
      // It may still say that the last attempt was not sent.
      dismissToast();
      // The balance may have fallen while a sheet was open.
      if (await exceedsBalance(store.getState(), shownQuote)) {
        const symbol = selectSourceToken(store.getState())?.symbol ?? '';
        const description = strings('bridge.obstacle.no_funds', { symbol });
        toast({ title: strings('bridge.submit_failed'), description, severity: 'danger' });
        dispatch(incrementBridgeBalanceRefreshKey());
        return;
      }
      const state = store.getState();
      // New token data reset the selected quote. Only the choice of another quote counts as a change.
      const choice = selectSelectedQuoteRequestId(state) ?? shownChoice;
      const isSameTrade = choice === shownChoice && isDeepEqual(selectTradeRequest(state), shownRequest);
      // A lock clears the quotes, and a trade confirmed before it must not be sent after the next unlock.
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
      // The button shows the progress until the sheet opens.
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
        // If the user has left the screen or locked the wallet, a notification reports the result.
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
        // The user knows of a rejection on the device, and the device's sheet shows its errors.
        if (!isUserRejection(error)) {
          AppLogger.error(error, { message: 'A trade was not sent' });
          void tellOfUnsentTrade(error);
        }
        void refreshSourceBalance(store.getState());
        dispatch(incrementBridgeBalanceRefreshKey());
        // The inputs stay, and the next attempt needs a new quote.
        if (isRouteOpen(BRIDGE.BRIDGE_VIEW)) requestQuotes(store.getState());
      } finally {
        hidePostTradeNotificationSurface();
      }
    });
  };
}

async function tellOfUnsentTrade(error: unknown): Promise<void> {
  // The lock stops a trade whose approval still waits for its block.
  await untilUnlocked();
  toast({ ...describeSubmitError(error), severity: 'danger', durationMs: REASON_VISIBLE_MS });
}

/** Also false if the chain does not answer; the submission then fails with its own error. */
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

/** Another device may have spent the money, which is then the reason why the trade was not sent. */
async function refreshSourceBalance(state: RootState): Promise<void> {
  const { AccountsController, AssetsController } = EngineHolder.context;
  const account = AccountsController.getAccountByAddress(selectSourceWalletAddress(state) ?? '');
  const chainId = selectSourceToken(state)?.chainId;
  if (!account || !chainId) return;
  const request = { chainIds: [formatChainIdToCaip(chainId)], forceUpdate: true };
  await AssetsController.getAssets([account], request).catch((error) =>
    AppLogger.error(error, 'The balance could not be read after a trade was not sent'),
  );
}

function selectQuoteAge(state: RootState) {
  const { isQuoteGoingToRefresh, quotesLastFetchedMs } = selectBridgeQuotes(state);
  const refreshRateMs = getQuoteRefreshRate(selectBridgeFeatureFlags(state), selectSourceToken(state));
  return { lastFetchedMs: quotesLastFetchedMs, refreshRateMs, isGoingToRefresh: isQuoteGoingToRefresh };
}
