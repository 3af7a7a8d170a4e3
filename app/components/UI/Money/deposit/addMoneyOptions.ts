import { regionHasProviderForAsset } from '@nembra/ramps-controller';
import { TransactionType } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useRampsProviders } from '~/components/UI/Ramp';
import { useHeadlessAllProvidersEnabled, useQXPayFiatConfig } from '~/components/UI/TransactionPay';
import { getMoneyAccountDepositAssetId } from '~/core/MoneyAccount';
import { selectKusdHoldings } from '~/selectors/kusd';
import { selectMoneyAccountVaultConfig } from '~/selectors/moneyAccountController';
import { selectHasAnyNonZeroTokenBalance } from '~/selectors/tokenBalancesController';

/** The asset to buy when the money account is funded with fiat. */
export function useMoneyAccountDepositAssetId() {
  const chainId = useSelector(selectMoneyAccountVaultConfig)?.chainId;
  return useMemo(() => getMoneyAccountDepositAssetId(chainId), [chainId]);
}

/** Whether a provider sells the asset for fiat in the user's region. True until the providers have been read. */
export function useRegionHasFiatProvider(assetId: string | undefined): boolean {
  const allProvidersEnabled = useHeadlessAllProvidersEnabled();
  const { providers, isLoading } = useRampsProviders();
  if (allProvidersEnabled && isLoading && providers.length === 0) return true;
  return regionHasProviderForAsset({ providers, assetId, allProvidersEnabled });
}

/** Whether the user can deposit fiat by card or bank transfer. */
export function useCanDepositFiat(): boolean {
  const { enabledTransactionTypes } = useQXPayFiatConfig();
  const hasProvider = useRegionHasFiatProvider(useMoneyAccountDepositAssetId());
  return enabledTransactionTypes.includes(TransactionType.moneyAccountDeposit) && hasProvider;
}

/** Whether the user has any way to add money. */
export function useHasActionableAddMoneyOptions(): boolean {
  const hasTokens = useSelector(selectHasAnyNonZeroTokenBalance);
  const canDepositFiat = useCanDepositFiat();
  const hasKusd = useSelector(selectKusdHoldings).length > 0;
  return hasTokens || canDepositFiat || hasKusd;
}
