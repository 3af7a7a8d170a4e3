import { type BridgeQuote, FeatureId, listTradeSteps } from '@nembra/bridge-controller';
import { closeHardwareSteps, submitOnDevice } from '~/components/UI/HardwareSteps';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { isHardwareAccount } from '~/util/address';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { KestlyticsSwapsEventSource } from '~/util/swaps';
import { followSubmittedTrade } from './followSubmittedTrade';
import type { QuickBuyTradeRecord } from './tradeRegistry';

type Submission = {
  quote: BridgeQuote;
  accountAddress: string;
  isStxEnabled: boolean;
  tokenSecurityTypeDestination: string | null;
  trade: QuickBuyTradeRecord;
  /** Whether the sheet is still open and can show an error. */
  isWatched(): boolean;
};

const LOCATION: Partial<Record<FeatureId, KestlyticsSwapsEventSource>> = {
  [FeatureId.QUICK_BUY_TOKEN_DETAILS]: KestlyticsSwapsEventSource.TokenView,
  [FeatureId.QUICK_BUY_EXPLORE]: KestlyticsSwapsEventSource.TrendingExplore,
  [FeatureId.QUICK_BUY_FOLLOW_TRADING]: KestlyticsSwapsEventSource.FollowTradingTokenScreen,
};

/** Submits a trade once, and reports its result in a toast. Resolves to the error if nothing was sent. */
export async function submitQuickBuy({
  quote,
  accountAddress,
  isStxEnabled,
  tokenSecurityTypeDestination,
  trade,
  isWatched,
}: Submission): Promise<unknown> {
  const { BridgeStatusController } = EngineHolder.context;
  const location = LOCATION[quote.featureId ?? FeatureId.UNKNOWN] ?? KestlyticsSwapsEventSource.MainView;
  try {
    const send = () =>
      quote.quote.intent
        ? BridgeStatusController.submitIntent({
            quoteResponse: quote,
            accountAddress,
            location,
            tokenSecurityTypeDestination,
          })
        : BridgeStatusController.submitTx(
            accountAddress,
            quote,
            isStxEnabled,
            undefined,
            location,
            undefined,
            undefined,
            tokenSecurityTypeDestination,
          );
    const submit = () =>
      isHardwareAccount(accountAddress)
        ? submitOnDevice({ fromAddress: accountAddress, steps: listTradeSteps([quote]), isOverlay: true, submit: send })
        : send();
    const submitted = await followSubmittedTrade(trade, submit, isWatched);
    closeHardwareSteps();
    if (!submitted) return new Error('Another trade is being submitted');
    analytics.trackEvent(
      AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.QUICK_BUY_SUBMITTED)
        .addProperties(trade.properties ?? {})
        .build(),
    );
    return undefined;
  } catch (error) {
    return error;
  }
}
