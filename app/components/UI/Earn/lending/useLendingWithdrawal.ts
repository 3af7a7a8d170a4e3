import { MAX_UINT256, ORIGIN_NEMBRA } from '@nembra/primitives';
import { TransactionType, WalletDevice } from '@nembra/transaction-controller';
import { useRef, useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { ConfirmationLoader, requestConfirmation } from '~/screens/Confirmations';
import { useAnalytics } from '~/util/analytics';
import { TraceName, trace } from '~/util/trace';
import { EVENT_LOCATIONS, EVENT_PROVIDERS } from '../constants';
import { EARN_EXPERIENCES, type EarnToken } from '../earnTokens/types';
import { selectNetworkOf } from '../selectNetworkOf';
import type { HealthFactorSimulation } from '../withdrawalRisk/aaveV3';
import { followTransaction } from './followTransaction';
import { useIsSelectedAccount } from './useIsSelectedAccount';
import { useReportTransaction } from './useReportTransaction';

export type LendingWithdrawal = {
  /** The account that withdraws. */
  owner: string;
  /** The receipt token, with its balance at the time of the review. */
  token: EarnToken;
  /** In smallest units, as decimal text. */
  amountTokenMinimalUnit: string;
  amountFiat: string;
  lendingProtocol: string;
  /** Empty when no pool is known. */
  lendingContractAddress: string;
  healthFactorSimulation: HealthFactorSimulation;
};

/** Creates the withdrawal for the user to confirm. A second press meanwhile does nothing. */
export function useLendingWithdrawal({ owner, token, amountTokenMinimalUnit, amountFiat }: LendingWithdrawal) {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const report = useReportTransaction();
  const [isConfirmDisabled, setIsConfirmDisabled] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const isRunning = useRef(false);
  const isOwnerSelected = useIsSelectedAccount(owner);
  const { address, balanceMinimalUnit, chainId, experience, symbol } = token;
  const { protocol, underlying } = experience.market ?? {};

  const end = () => {
    isRunning.current = false;
    setIsConfirmDisabled(false);
  };
  const handleConfirm = async () => {
    if (
      isRunning.current ||
      !isOwnerSelected ||
      !amountTokenMinimalUnit ||
      !address ||
      !chainId ||
      !underlying?.address ||
      !protocol
    )
      return;
    isRunning.current = true;
    setIsConfirmDisabled(true);
    setHasFailed(false);
    trackEvent(
      createEventBuilder(KestlyticsEvents.EARN_ACTION_SUBMITTED)
        .addProperties({
          action_type: 'withdrawal',
          selected_provider: EVENT_PROVIDERS.TORVANE,
          location: EVENT_LOCATIONS.EARN_LENDING_WITHDRAW_CONFIRMATION_VIEW,
          experience: EARN_EXPERIENCES.STABLECOIN_LENDING,
          token: symbol,
          transaction_value: amountFiat,
        })
        .build(),
    );
    const data = { chainId, experience: EARN_EXPERIENCES.STABLECOIN_LENDING };
    trace({ name: TraceName.EarnWithdrawConfirmationScreen, data });
    // Withdraw the maximum: interest that accrues until the transaction is mined would stay behind.
    const amount = amountTokenMinimalUnit === balanceMinimalUnit ? String(MAX_UINT256) : amountTokenMinimalUnit;
    try {
      const networkClientId = await selectNetworkOf(chainId);
      const type = TransactionType.lendingWithdraw;
      let isAdded = false;
      const add = async () => {
        const { transactionMeta } = await EngineHolder.context.EarnController.executeLendingWithdraw({
          amount,
          chainId,
          protocol,
          owner,
          underlyingTokenAddress: underlying.address,
          gasOptions: { gasLimit: 'none' },
          txOptions: { deviceConfirmedOn: WalletDevice.QX_MOBILE, networkClientId, origin: ORIGIN_NEMBRA, type },
        });
        isAdded = true;
        followTransaction(transactionMeta.id, (news, transaction) => {
          report(news, transaction);
          if (news !== 'submitted') end();
        });
      };
      await requestConfirmation(add, { loader: ConfirmationLoader.Call });
      if (!isAdded) end();
    } catch {
      setHasFailed(true);
      end();
    }
  };
  return { isConfirmDisabled, isOwnerSelected, hasFailed, handleConfirm };
}
