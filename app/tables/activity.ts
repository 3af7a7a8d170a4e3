import { KusdConversionDetails } from '~/components/UI/Kusd';
import { useStartDeposit, useStartWithdrawal } from '~/components/UI/Money';
import {
  PerpsActivityRow,
  usePerpsActivityItems,
  usePerpsDepositRetry,
  usePerpsWithdrawalRetry,
} from '~/components/UI/Perps';
import {
  PredictActivityRow,
  usePredictActivityItems,
  usePredictClaimRetry,
  usePredictDepositRetry,
  usePredictWithdrawalRetry,
} from '~/components/UI/Predict';
import { RampActivityRow, useRampActivityItems } from '~/components/UI/RampOrders';
import { type Hubs, OWN } from '~/util/tables';

export const ACTIVITY_TABLES: Hubs['activity'] = {
  sources: {
    wallet: OWN,
    accountsService: OWN,
    moxels: OWN,
    orders: () => useRampActivityItems,
  },
  placesElsewhere: {
    predictions: () => usePredictActivityItems,
    perps: () => usePerpsActivityItems,
  },
  rows: {
    rampOrder: () => RampActivityRow,
    predictActivity: () => PredictActivityRow,
    perpsTransaction: () => PerpsActivityRow,
    default: OWN,
  },
  details: {
    send: OWN,
    receive: OWN,
    approveSpendingCap: OWN,
    increaseSpendingCap: OWN,
    revokeSpendingCap: OWN,
    nftMint: OWN,
    nftBuy: OWN,
    nftSell: OWN,
    stake: OWN,
    unstake: OWN,
    stakingClaim: OWN,
    stakingVote: OWN,
    swap: OWN,
    bridge: OWN,
    wrap: OWN,
    unwrap: OWN,
    lendingDeposit: OWN,
    lendingWithdrawal: OWN,
    contractDeployment: OWN,
    contractInteraction: OWN,
    predictionsAddFunds: OWN,
    predictionsWithdrawFunds: OWN,
    predictionClaimWinnings: OWN,
    perpsAddFunds: OWN,
    perpsWithdrawFunds: OWN,
    moneyAddFunds: OWN,
    moneyWithdrawFunds: OWN,
    claimKusdBonus: OWN,
    convert: () => KusdConversionDetails,
    default: OWN,
  },
  retries: {
    moneyAddFunds: () => useStartDeposit,
    moneyWithdrawFunds: () => useStartWithdrawal,
    perpsAddFunds: () => usePerpsDepositRetry,
    perpsWithdrawFunds: () => usePerpsWithdrawalRetry,
    predictionsAddFunds: () => usePredictDepositRetry,
    predictionsWithdrawFunds: () => usePredictWithdrawalRetry,
    predictionClaimWinnings: () => usePredictClaimRetry,
  },
};
