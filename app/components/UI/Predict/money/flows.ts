import {
  NothingToClaimError,
  PendingResolutionError,
  type PredictAnalyticsProperties,
} from '@nembra/predict-controller';
import { isUserRejection } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { strings, type TextKey } from '~/locales/i18n';
import { ConfirmationLoader, requestConfirmation } from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';
import { getEvmAccountFromSelectedAccountGroup } from '../queries/selectedAccount';
import { usePredictNetworkManagement } from '../queries/usePredictNetworkManagement';
import { PredictToasts, showPredictToast } from '../toasts/predictToasts';
import { accountStateQuery } from './accountKind';

type FlowOptions = { analyticsProperties?: PredictAnalyticsProperties };

const controller = () => EngineHolder.context.PredictController;

/** Opens the confirmation at once, and tells if there is nothing to confirm in the end. */
async function begin(
  add: () => Promise<unknown>,
  { loader, title, reasonOf }: { loader: ConfirmationLoader; title: TextKey; reasonOf?: (error: unknown) => TextKey },
): Promise<void> {
  try {
    await requestConfirmation(
      async () => {
        await ensureNetwork();
        await add();
      },
      { loader },
    );
  } catch (error) {
    if (isUserRejection(error)) return;
    AppLogger.log('Money of predictions could not be moved', error);
    const reason = strings(reasonOf?.(error) ?? 'predict.toast.not_begun');
    showPredictToast(PredictToasts.failed({ title: strings(title), description: reason }));
  }
}

// It holds no state of React's.
const ensureNetwork = () => usePredictNetworkManagement().ensurePolygonNetworkExists();

/** Brings money to the venue. The user chooses on the confirmation how much, and what pays. */
export const deposit = (options: FlowOptions = {}): Promise<void> =>
  begin(() => controller().depositWithConfirmation(options), {
    loader: ConfirmationLoader.CustomAmount,
    title: 'predict.toast.deposit_failed',
  });

/** Whether the owner pays for the network hangs on the kind of the trading wallet, and the confirmation tells. */
const readWalletKind = () => {
  const address = getEvmAccountFromSelectedAccountGroup()?.address;
  return reactQueryService.queryClient.fetchQuery({ ...accountStateQuery(address), staleTime: 60_000 });
};

/** Takes money out of the venue. */
export const withdraw = (): Promise<void> =>
  begin(
    async () => {
      await readWalletKind();
      await controller().prepareWithdraw();
    },
    { loader: ConfirmationLoader.CustomAmount, title: 'predict.toast.withdraw_failed' },
  );

/** Fetches what has been won, and clears away what has been lost. */
export const claim = ({ analyticsProperties }: FlowOptions = {}): Promise<void> =>
  begin(
    async () => {
      // The list that is claimed may be older than what the screen shows.
      await Promise.all([controller().getPositions({ claimable: true }), readWalletKind()]);
      await controller().claimWithConfirmation(analyticsProperties);
    },
    {
      loader: ConfirmationLoader.PredictClaim,
      title: 'predict.toast.claim_failed',
      reasonOf: (error) =>
        error instanceof NothingToClaimError
          ? 'predict.toast.claim_taken'
          : error instanceof PendingResolutionError
            ? 'predict.toast.claim_not_ready'
            : 'predict.toast.not_begun',
    },
  );

const WAYS = { deposit, withdraw, claim };

/** For other areas: starts the deposit, whose confirmation opens as a screen of its own. */
export const usePredictDeposit = (): Pick<typeof WAYS, 'deposit'> => WAYS;

// For the activity, where a payment that has failed can be begun anew.
export const usePredictDepositRetry = () => WAYS.deposit;
export const usePredictWithdrawalRetry = () => WAYS.withdraw;
export const usePredictClaimRetry = () => WAYS.claim;
