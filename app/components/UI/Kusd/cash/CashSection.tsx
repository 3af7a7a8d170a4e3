import { ListItem, maskOf, SensitiveTextLength } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionTitle, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { KUSD_TOKEN } from '~/constants/kusd';
import { useHoldings } from '~/hooks/useHoldings';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectMoneyHubEnabledFlag } from '~/selectors/featureFlagController/money';
import { selectIsKusdConversionGeoEligible, selectKusdConvertibleTokens } from '~/selectors/kusd';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { useFormatters } from '~/util/intl';
import { CashGetKusdEmptyState } from './CashGetKusdEmptyState';
import { KusdAvatar } from './KusdAvatar';
import { useKusdBalance } from './useKusdBalance';

const MASK = maskOf(SensitiveTextLength.Short);

/**
 * The user's kUSD on the home, or an offer to get some. Hidden when neither applies. It is refreshed with the tokens.
 */
export function CashSection(section: HomepageSectionProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const { amounts, isEmpty } = useHoldings();
  const isHubEnabled = useSelector(selectMoneyHubEnabledFlag);
  const isEligible = useSelector(selectIsKusdConversionGeoEligible);
  const { hasKusdBalanceOnAnyChain } = useKusdBalance();
  const hasConvertibleTokens = useSelector(selectKusdConvertibleTokens).length > 0;
  const hasWay = isEligible && hasConvertibleTokens;
  const open = () => navigate(RouteNames.WALLET.CASH_TOKENS_FULL_VIEW);
  return (
    <HomepageSectionWrapper
      {...section}
      // Hidden until the balances have loaded: appearing late, it would push the tokens down.
      enabled={isHubEnabled && amounts === 'known' && !isEmpty && (hasKusdBalanceOnAnyChain || hasWay)}
      viewed
      isLoading={amounts === 'loading'}
      isEmpty={!hasKusdBalanceOnAnyChain}
      itemCount={1}
      analyticsName="cash"
    >
      <HomepageSectionTitle name="cash" title={strings('earn.cash.title')} onPress={open} />
      {hasKusdBalanceOnAnyChain ? <KusdTotal onPress={open} /> : <CashGetKusdEmptyState />}
    </HomepageSectionWrapper>
  );
}

function KusdTotal({ onPress }: { onPress: () => void }) {
  const isHidden = useSelector(selectPrivacyMode);
  const currency = useSelector(selectCurrentCurrency);
  const { formatCurrencyWithMinThreshold } = useFormatters();
  const { fiatBalanceAggregated, holdings } = useKusdBalance();
  const balance = holdings.reduce((sum, holding) => sum + Number(holding.balance), 0);
  return (
    <ListItem
      onPress={onPress}
      avatar={<KusdAvatar hasBadge={false} />}
      title={KUSD_TOKEN.name}
      description={isHidden ? MASK : `${formatTokenQuantity(balance, locale)} ${KUSD_TOKEN.symbol}`}
      value={isHidden ? MASK : formatCurrencyWithMinThreshold(fiatBalanceAggregated, currency)}
    />
  );
}
