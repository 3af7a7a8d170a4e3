/*
 * Shows a single bar for money that is moving to or from the exchange, with a deposit taking
 * precedence over a withdrawal. One hook filters the pending requests of the selected account and
 * gives each shown item a percentage; the component adds up the amounts of the shown kind. For
 * withdrawals, a second hook writes estimated stages to the controller on a timer, and the first
 * hook reads that progress from the selected controller state.
 */
import { maskOf, ProgressRuler, SensitiveTextLength, Text, TextColor, useTailwind } from '@nembra/design-system';
import {
  formatPerpsFiat,
  isInFlightOn,
  type PerpsControllerState,
  WITHDRAWAL_PROGRESS_STAGES,
} from '@nembra/perps-controller';
import { isSameAddress } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getPerpsController } from '~/core/Perps';
import { strings } from '~/locales/i18n';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsControllerState, selectWithdrawalRequestsBySelectedAccount } from '~/selectors/perpsController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { selectTransactions } from '~/selectors/transactionController';
import { PerpsHomeViewSelectorsIDs as ids } from '../testIds';

/**
 * The time between two stages, so the bar moves by elapsed time and not by events from the
 * exchange.
 */
const HYPERLIQUID_WITHDRAWAL_PROGRESS_INTERVAL_MS = 30_000;
/**
 * Also the lowest value shown for a withdrawal, so a new one does not start with an empty bar.
 */
const [FIRST_STAGE] = WITHDRAWAL_PROGRESS_STAGES;
/** In percent. The remaining part is up to the exchange, which only reports the end. */
const DEPOSIT_PROGRESS: Partial<Record<TransactionStatus, number>> = {
  [TransactionStatus.approved]: 15,
  [TransactionStatus.signed]: 25,
  [TransactionStatus.submitted]: 50,
  [TransactionStatus.confirmed]: 80,
};

/** The progress of the latest pending deposit or withdrawal, and what is on its way in all. */
export function PerpsProgressBar() {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const { deposit, deposits, withdrawal, withdrawals } = useMoneyOnItsWay();
  // Called before the early return, as hooks must be, and also while a deposit hides the
  // withdrawal. The withdrawal's progress therefore continues in the background.
  useWithdrawalSteps(withdrawal?.id);
  const moving = deposit ?? withdrawal;
  if (!moving) return null;
  // Adds up one direction only: deposits of 100 and 50 with a withdrawal of 30 show 150. The list
  // is not empty here, since `moving` comes from its last entry.
  const total = BigNumber.sum(...(deposit ? deposits : withdrawals).map(({ amount }) => amount));
  const amount = isHidden ? maskOf(SensitiveTextLength.Short) : formatPerpsFiat(total.toFixed());
  const text = strings(deposit ? 'perps.deposit.on_its_way' : 'perps.withdrawal.on_its_way', { amount });
  return (
    <View style={tw('gap-2 pb-6')} testID={ids.PROGRESS}>
      <Text color={TextColor.TextAlternative}>{text}</Text>
      <ProgressRuler size="sm" progress={moving.progress / 100} accessibilityLabel={text} />
    </View>
  );
}

export function useMoneyOnItsWay() {
  const state = useSelector(selectPerpsControllerState);
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const transactions = useSelector(selectTransactions);
  const requests = useSelector(selectWithdrawalRequestsBySelectedAccount);
  // Without an account there is no `deposit` or `withdrawal` key either, so the caller reads both
  // as undefined and renders nothing.
  if (!state || !address) return { deposits: [], withdrawals: [] };
  const isMoving = (request: PerpsControllerState['withdrawalRequests'][number]) => isInFlightOn(request, state);
  const ownDeposits = state.depositRequests.filter(({ accountAddress = '' }) => isSameAddress(accountAddress, address));

  const deposits = ownDeposits.filter(isMoving).flatMap((request) => {
    const transaction = transactions.find(({ id }) => id === request.transactionId);
    // A request without a matching transaction is treated as confirmed, at 80 percent, but the
    // next check keeps it only while it is bridging. A status that is not in the table gives
    // undefined and drops the request.
    const progress = DEPOSIT_PROGRESS[transaction?.status ?? TransactionStatus.confirmed];
    // A deposit that still waits for approval is not shown.
    return progress && (transaction || request.status === 'bridging') ? [{ ...request, progress }] : [];
  });
  // The controller stores one progress value, tagged with a withdrawal's id. If the tag names
  // another withdrawal, that value is ignored and the first stage is shown.
  const { activeWithdrawalId, progress } = state.withdrawalProgress;
  const withdrawals = requests.filter(isMoving);
  const withdrawal = withdrawals.at(-1);
  return {
    deposits,
    deposit: deposits.at(-1),
    withdrawals,
    withdrawal: withdrawal && {
      id: withdrawal.id,
      progress: activeWithdrawalId === withdrawal.id ? Math.max(progress, FIRST_STAGE) : FIRST_STAGE,
    },
  };
}

/**
 * Advances the bar by the usual duration, since the exchange reports no progress. It never reaches 100 percent by
 * itself.
 */
function useWithdrawalSteps(id: string | undefined): void {
  // Depends on the id alone, so a different withdrawal gets a new timer while ordinary renders
  // leave the running one in place.
  useEffect(() => {
    const controller = getPerpsController();
    if (!id || !controller) return;
    // Reads the controller at each call, because a value captured when the effect started would be
    // out of date at later ticks.
    const read = () => {
      const { activeWithdrawalId, progress } = controller.state.withdrawalProgress;
      return activeWithdrawalId === id ? progress : 0;
    };
    // Progress already made for this id is kept, so opening the screen again does not move the bar
    // back.
    if (read() === 0) controller.updateWithdrawalProgress(FIRST_STAGE, id);
    const timer = setInterval(() => {
      // Takes the first stage above the current progress, which needs the stages in ascending
      // order. With stages 10, 20 and 30 and a progress of 20, the next is 30; after that the
      // timer stops.
      const next = WITHDRAWAL_PROGRESS_STAGES.find((stage) => stage > read());
      if (next === undefined) clearInterval(timer);
      else controller.updateWithdrawalProgress(next, id);
    }, HYPERLIQUID_WITHDRAWAL_PROGRESS_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [id]);
}
