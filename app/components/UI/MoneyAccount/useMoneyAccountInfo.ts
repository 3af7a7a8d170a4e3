import { useSelector } from 'react-redux';
import { selectMoneyEnableMoneyAccountFlag } from '~/selectors/featureFlagController/money';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';

export function useMoneyAccountInfo() {
  const isMoneyAccountFeatureEnabled = useSelector(selectMoneyEnableMoneyAccountFlag);
  const primaryMoneyAccount = useSelector(selectPrimaryMoneyAccount);
  return { isMoneyAccountFeatureEnabled, hasMoneyAccount: primaryMoneyAccount !== undefined, primaryMoneyAccount };
}
