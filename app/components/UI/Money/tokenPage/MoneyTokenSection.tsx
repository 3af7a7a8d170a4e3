import { useSelector } from 'react-redux';
import type { TokenButton, TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import { selectConversionRateBySymbol } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { useMoneyAssetOverviewCtaVisibility } from '../deposit/ctaVisibility';
import { MoneyAssetOverviewBalanceCta } from './MoneyAssetOverviewBalanceCta';
import { MoneyEarnBanner } from './MoneyEarnBanner';
import { useAssetOverviewDeposit } from './useAssetOverviewDeposit';

/** The section of a token's page that shows what it could earn in the money account. */
export function MoneyTokenSection({ token, balance, market }: TokenPage) {
  const { worth, isBalanceCtaEligible } = useMoneyOffer({ token, balance, market });
  const deposit = useAssetOverviewDeposit(token, Number(balance.amount) > 0);
  const label = 'money.token_page.start_earning_no_apy';
  return isBalanceCtaEligible ? (
    <MoneyAssetOverviewBalanceCta
      worth={worth}
      currency={market.currency}
      onPress={() => void deposit('balance', label, strings(label))}
    />
  ) : (
    <MoneyEarnBanner asset={token} />
  );
}

/** The deposit button among a token page's actions. */
export function useMoneyTokenButton({ token, balance, market }: TokenPage): TokenButton | undefined {
  const { isFooterCtaEligible } = useMoneyOffer({ token, balance, market });
  const deposit = useAssetOverviewDeposit(token, Number(balance.amount) > 0);
  const label = 'money.token_page.footer';
  if (!isFooterCtaEligible) return undefined;
  return { label: strings(label), iconName: 'Kusd', onPress: () => void deposit('footer', label, strings(label)) };
}

function useMoneyOffer({ token, balance, market }: Pick<TokenPage, 'token' | 'balance' | 'market'>) {
  const dollar = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  const amount = Number(balance.amount ?? 0);
  const worth = amount * (market.figures?.price ?? Number.NaN);
  return { worth, ...useMoneyAssetOverviewCtaVisibility(token, amount > 0, worth / dollar) };
}
