import { createMoneyAccountDepositView } from '~/components/UI/MoneyAccount';
import { useCustomAmount } from '~/components/UI/TransactionPay';
import { BalanceProjection } from './BalanceProjection';

/** Puts money into the money account, paid with any token. */
export const moneyAccountDepositView = createMoneyAccountDepositView({ Rows: ProjectionOfDeposit });

function ProjectionOfDeposit() {
  return <BalanceProjection amount={Number(useCustomAmount().text)} />;
}
