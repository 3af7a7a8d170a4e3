import type { CardCreditWallet, CardWithdrawEstimation } from '@nembra/card-controller';
import type { UseQueryOptions } from '@tanstack/react-query';
import { EngineHolder } from '~/core/Engine/holder';

export const dashboardKeys = {
  all: () => ['card', 'dashboard'] as const,
  delegationSettings: () => ['card', 'dashboard', 'delegationSettings'] as const,
  externalWalletDetails: () => ['card', 'dashboard', 'externalWalletDetails'] as const,
  cardDetails: () => ['card', 'dashboard', 'cardDetails'] as const,
  kycStatus: () => ['card', 'dashboard', 'kycStatus'] as const,
  priorityTokenOnChain: (address?: string) => ['card', 'dashboard', 'priorityToken', 'onChain', address] as const,
  latestAllowance: (address?: string, chainId?: string, owner?: string, spender?: string, decimals?: number) =>
    ['card', 'dashboard', 'latestAllowance', address, chainId, owner, spender, decimals] as const,
  registrationSettings: () => ['card', 'dashboard', 'registrationSettings'] as const,
  registrationStatus: (onboardingId?: string) => ['card', 'dashboard', 'registrationStatus', onboardingId] as const,
  consentSet: (onboardingId?: string) => ['card', 'dashboard', 'consentSet', onboardingId] as const,
  immersveSupportedRegions: () => ['card', 'dashboard', 'immersveSupportedRegions'] as const,
};

export const pinKeys = {
  all: () => ['card', 'pin'] as const,
  token: () => ['card', 'pin', 'token'] as const,
};

export const cashbackKeys = {
  all: () => ['card', 'cashback'] as const,
  wallet: () => ['card', 'cashback', 'wallet'] as const,
  withdrawEstimation: () => ['card', 'cashback', 'withdraw-estimation'] as const,
};

export const creditKeys = {
  all: () => ['card', 'credit'] as const,
  wallet: () => ['card', 'credit', 'wallet'] as const,
  withdrawEstimation: () => ['card', 'credit', 'withdraw-estimation'] as const,
};

export const authKeys = {
  all: () => ['card', 'auth'] as const,
  initiate: () => ['card', 'auth', 'initiate'] as const,
  submit: () => ['card', 'auth', 'submit'] as const,
  stepAction: () => ['card', 'auth', 'step-action'] as const,
  logout: () => ['card', 'auth', 'logout'] as const,
};

const transactionKeys = {
  all: () => ['card', 'transactions'] as const,
  list: (providerId?: string | null, limit?: number, fromDate?: number, toDate?: number) =>
    ['card', 'transactions', providerId, limit, fromDate, toDate] as const,
  index: (providerId?: string | null, fromDate?: number) =>
    ['card', 'transactions', 'index', providerId, fromDate] as const,
};

// The issuer's debt is read each time it is shown. An estimate is read only on request.
const ALWAYS = { staleTime: 0 } as const;
const ON_DEMAND = { ...ALWAYS, enabled: false } as const;

export const cashbackWalletOptions = (): UseQueryOptions<CardCreditWallet> => ({
  queryKey: cashbackKeys.wallet(),
  queryFn: async () => EngineHolder.context.CardController.getCashbackWallet(),
  ...ALWAYS,
});
export const cashbackWithdrawEstimationOptions = (): UseQueryOptions<CardWithdrawEstimation> => ({
  queryKey: cashbackKeys.withdrawEstimation(),
  queryFn: async () => EngineHolder.context.CardController.getCashbackWithdrawEstimation(),
  ...ON_DEMAND,
});
export const creditWalletOptions = (): UseQueryOptions<CardCreditWallet> => ({
  queryKey: creditKeys.wallet(),
  queryFn: async () => EngineHolder.context.CardController.getCreditWallet(),
  ...ALWAYS,
});
export const creditWithdrawEstimationOptions = (): UseQueryOptions<CardWithdrawEstimation> => ({
  queryKey: creditKeys.withdrawEstimation(),
  queryFn: async () => EngineHolder.context.CardController.getCreditWithdrawEstimation(),
  ...ON_DEMAND,
});

/** All queries about the card. Invalidating a key also invalidates the keys that begin with it. */
export const cardQueries = {
  keys: { all: () => ['card'] as const },
  dashboard: { keys: dashboardKeys },
  pin: { keys: pinKeys },
  cashback: {
    keys: cashbackKeys,
    walletOptions: cashbackWalletOptions,
    withdrawEstimationOptions: cashbackWithdrawEstimationOptions,
  },
  credit: {
    keys: creditKeys,
    walletOptions: creditWalletOptions,
    withdrawEstimationOptions: creditWithdrawEstimationOptions,
  },
  auth: { keys: authKeys },
  transactions: { keys: transactionKeys },
};
