import { ORIGIN_NEMBRA } from '@nembra/primitives';
import {
  type AddTransactionResult,
  readApproval,
  type TransactionMeta,
  TransactionType,
  WalletDevice,
} from '@nembra/transaction-controller';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { ConfirmationLoader, requestConfirmation } from '~/screens/Confirmations';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { TraceName, trace } from '~/util/trace';
import { EVENT_LOCATIONS, EVENT_PROVIDERS } from '../constants';
import { EARN_EXPERIENCES, type EarnToken } from '../earnTokens/types';
import { selectNetworkOf } from '../selectNetworkOf';
import { followTransaction } from './followTransaction';
import {
  EARN_LENDING_ACTIONS,
  type EarnLendingAction,
  type FirstAction,
  findPendingAllowance,
  getNextStep,
  listSteps,
} from './steps';
import { useIsSelectedAccount } from './useIsSelectedAccount';
import { useReportTransaction } from './useReportTransaction';

const { ALLOWANCE_INCREASE, ALLOWANCE_RESET, DEPOSIT } = EARN_LENDING_ACTIONS;

export type LendingDeposit = FirstAction & {
  /** The account that deposits, and whose allowance was read. */
  owner: string;
  token: EarnToken;
  /** In smallest units, as decimal text. */
  amountTokenMinimalUnit: string;
  amountFiat: string;
};

/** Runs the steps of a deposit. Each press runs the active one. */
export function useLendingDeposit({ owner, token, amountTokenMinimalUnit: amount, ...first }: LendingDeposit) {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const report = useReportTransaction();
  const isOwnerSelected = useIsSelectedAccount(owner);
  const network = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, token.chainId)?.name);
  const [activeStep, setActiveStep] = useState<EarnLendingAction>(
    first.needsAllowanceReset ? ALLOWANCE_RESET : first.action,
  );
  const [steps, setSteps] = useState(() => listSteps(activeStep));
  const [loadingStep, setLoadingStep] = useState<EarnLendingAction>();
  const [isConfirmDisabled, setIsConfirmDisabled] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const isRunning = useRef(false);
  const stopFollowing = useRef<() => void>(undefined);
  const { protocol, underlying } = token.experience.market ?? {};

  const begin = (step: EarnLendingAction) => {
    isRunning.current = true;
    setIsConfirmDisabled(true);
    setLoadingStep(step);
    setHasFailed(false);
  };
  const end = () => {
    isRunning.current = false;
    setIsConfirmDisabled(false);
    setLoadingStep(undefined);
  };
  const goOn = (step: EarnLendingAction) => {
    setActiveStep(step);
    // Lowering the limit in the confirmation may add steps.
    setSteps((listed) => (listed.includes(step) ? listed : listSteps(step)));
  };

  const follow = ({ id }: TransactionMeta, step: EarnLendingAction) => {
    const stop = followTransaction(id, (news, transaction) => {
      report(news, transaction);
      if (news === 'submitted') return;
      end();
      if (news === 'failed') setHasFailed(true);
      const approval = news === 'confirmed' && readApproval(transaction.txParams);
      if (approval) goOn(getNextStep(approval.value, token, BigInt(amount)));
    });
    // Keep following the deposit itself: this screen closes with it, and its end is still reported.
    if (step !== DEPOSIT) stopFollowing.current = stop;
  };

  const resume = useEffectEvent(() => {
    const { transactions } = EngineHolder.context.TransactionController.state;
    const pending = findPendingAllowance(transactions, owner, token);
    if (!pending) return;
    const step = readApproval(pending.txParams)?.value === 0n ? ALLOWANCE_RESET : ALLOWANCE_INCREASE;
    goOn(step);
    begin(step);
    follow(pending, step);
  });
  useEffect(() => {
    resume();
    return () => stopFollowing.current?.();
  }, []);

  /** Asks the user to confirm the transaction of the active step. */
  const run = async (operationName: string, add: () => Promise<AddTransactionResult>): Promise<void> => {
    let isAdded = false;
    const addAndFollow = async () => {
      const { transactionMeta } = await add();
      isAdded = true;
      follow(transactionMeta, activeStep);
    };
    try {
      const returnsToSource = activeStep !== DEPOSIT;
      await requestConfirmation(addAndFollow, { loader: ConfirmationLoader.Call, returnsToSource });
    } catch (error) {
      AppLogger.error(error, `[${operationName}] Lending deposit failed`);
      setHasFailed(true);
    }
    if (!isAdded) end();
  };
  const describe = (networkClientId: string, type: TransactionType) => ({
    owner,
    protocol: protocol ?? '',
    underlyingTokenAddress: underlying?.address ?? '',
    chainId: token.chainId,
    gasOptions: { gasLimit: 'none' } as const,
    txOptions: { deviceConfirmedOn: WalletDevice.QX_MOBILE, networkClientId, origin: ORIGIN_NEMBRA, type },
  });
  const { EarnController } = EngineHolder.context;
  const approve = (name: string, networkClientId: string, limit: string) => {
    const operation = describe(networkClientId, TransactionType.tokenMethodIncreaseAllowance);
    return run(name, () => EarnController.executeLendingTokenApprove({ ...operation, amount: limit }));
  };
  const runStep: Record<EarnLendingAction, (networkClientId: string) => Promise<void>> = {
    [ALLOWANCE_RESET]: (networkClientId) => approve('resetTokenAllowance', networkClientId, '0'),
    [ALLOWANCE_INCREASE]: (networkClientId) => approve('increaseTokenAllowance', networkClientId, amount),
    [DEPOSIT]: (networkClientId) => {
      const data = { chainId: token.chainId, experience: EARN_EXPERIENCES.STABLECOIN_LENDING };
      trace({ name: TraceName.EarnDepositConfirmationScreen, data });
      const operation = describe(networkClientId, TransactionType.lendingDeposit);
      return run('depositTokens', () => EarnController.executeLendingDeposit({ ...operation, amount }));
    },
  };

  const handleConfirm = async () => {
    trackEvent(
      createEventBuilder(KestlyticsEvents.EARN_DEPOSIT_REVIEW_CONFIRM_CLICKED)
        .addProperties({
          selected_provider: EVENT_PROVIDERS.TORVANE,
          text: 'Confirm',
          location: EVENT_LOCATIONS.EARN_LENDING_DEPOSIT_CONFIRMATION_VIEW,
          network,
          step: activeStep.toLowerCase(),
        })
        .build(),
    );
    const isAllowed = first.action === ALLOWANCE_INCREASE || first.action === DEPOSIT;
    if (isRunning.current || !isAllowed || !isOwnerSelected || !protocol || !underlying?.address || !token.address)
      return;
    begin(activeStep);
    try {
      await runStep[activeStep](await selectNetworkOf(token.chainId));
    } catch (error) {
      AppLogger.error(error, 'The network of a lending deposit could not be selected');
      setHasFailed(true);
      end();
    }
  };

  return { steps, activeStep, loadingStep, isConfirmDisabled, isOwnerSelected, hasFailed, handleConfirm };
}
