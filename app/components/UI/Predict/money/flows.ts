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
import { refreshPredictAccount } from '../queries/refreshPredictAccount';
import { getEvmAccountFromSelectedAccountGroup } from '../queries/selectedAccount';
import { usePredictNetworkManagement } from '../queries/usePredictNetworkManagement';
import { PredictToasts, showPredictToast } from '../toasts/predictToasts';
import { accountStateQuery } from './accountKind';

type FlowOptions = { analyticsProperties?: PredictAnalyticsProperties };

const controller = () => EngineHolder.context.PredictController;

/** Opens the confirmation at once, and shows an error if the request cannot be prepared. */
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
    // Another device may have moved the money or claimed the winnings.
    refreshPredictAccount();
    AppLogger.log('Money of predictions could not be moved', error);
    const reason = strings(reasonOf?.(error) ?? 'predict.toast.not_begun');
    showPredictToast(PredictToasts.failed({ title: strings(title), description: reason }));
  }
}

// Despite its name, this function uses no hooks, so it can be called here.
const ensureNetwork = () => usePredictNetworkManagement().ensurePolygonNetworkExists();

/** Starts a deposit. The user chooses the amount and the payment method on the confirmation. */
export const deposit = (options: FlowOptions = {}): Promise<void> =>
  begin(() => controller().depositWithConfirmation(options), {
    loader: ConfirmationLoader.CustomAmount,
    title: 'predict.toast.deposit_failed',
  });

/** Reads the kind of trading wallet, which decides whether the confirmation shows a network fee. */
const readWalletKind = () => {
  const address = getEvmAccountFromSelectedAccountGroup()?.address;
  return reactQueryService.queryClient.fetchQuery({ ...accountStateQuery(address), staleTime: 60_000 });
};

/** Starts a withdrawal. */
export const withdraw = (): Promise<void> =>
  begin(
    async () => {
      await readWalletKind();
      await controller().prepareWithdraw();
    },
    { loader: ConfirmationLoader.CustomAmount, title: 'predict.toast.withdraw_failed' },
  );

/** Claims all winnings, and clears lost positions. */
export const claim = ({ analyticsProperties }: FlowOptions = {}): Promise<void> =>
  begin(
    async () => {
      // The controller claims the positions in its state, which may be older than those on the screen.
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

/** For other features: starts a deposit, whose confirmation is a screen of its own. */
export const usePredictDeposit = (): Pick<typeof WAYS, 'deposit'> => WAYS;

// For the activity, where a failed transaction can be started again.
export const usePredictDepositRetry = () => WAYS.deposit;
export const usePredictWithdrawalRetry = () => WAYS.withdraw;
export const usePredictClaimRetry = () => WAYS.claim;
