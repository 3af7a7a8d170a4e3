import { createMoneyAccountDepositView } from '~/components/UI/MoneyAccount';
import { useCustomAmount } from '~/components/UI/TransactionPay';
import { BalanceProjection } from './BalanceProjection';

/** The confirmation of a money account deposit, paid with any token. */
export const moneyAccountDepositView = createMoneyAccountDepositView({ Rows: ProjectionOfDeposit });

function ProjectionOfDeposit() {
  return <BalanceProjection amount={Number(useCustomAmount().text)} />;
}
