import { useSelector } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { useMoneySlice } from '~/components/UI/MoneyAccount';
import { refetchMoneyAccount } from '~/core/MoneyAccount';
import { selectIsMoneyAccountOffered, selectIsMoneyAccountVisible } from '~/selectors/moneyAccountEligibility';
import { useMoneyBalance } from '../queries/useMoneyBalance';
import { MoneyBalanceCard } from './MoneyBalanceCard';

/** The money account's section on the wallet's home. */
export function MoneySection(section: HomepageSectionProps) {
  const isOffered = useSelector(selectIsMoneyAccountOffered);
  const isInvited = useSelector(selectIsMoneyAccountVisible);
  // Money that is already there must stay within reach, also where the account is not available.
  const { isVisible: hasMoney } = useMoneySlice();
  if (isOffered && (isInvited || hasMoney)) return <Enabled {...section} />;
  return (
    <HomepageSectionWrapper {...section} {...NOTHING} enabled={false} viewed={false}>
      {null}
    </HomepageSectionWrapper>
  );
}

const NOTHING = { isLoading: false, isEmpty: true, itemCount: 0, analyticsName: 'money' };

function Enabled(section: HomepageSectionProps) {
  const { balance, isLoading } = useMoneyBalance();
  return (
    <HomepageSectionWrapper
      {...section}
      enabled
      viewed
      refresh={refetchMoneyAccount}
      isLoading={isLoading}
      isEmpty={!balance?.isGreaterThan(0)}
      itemCount={1}
      analyticsName="money"
    >
      <MoneyBalanceCard />
    </HomepageSectionWrapper>
  );
}
