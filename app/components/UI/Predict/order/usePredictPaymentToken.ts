import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectPredictSelectedPaymentToken } from '~/selectors/predictController';

type Token = { address: string; chainId?: string; symbol: string };

const CHANGES = {
  onPaymentTokenChange(token: Token | null | undefined): void {
    if (token) EngineHolder.context.PredictController.selectPaymentToken(token);
  },
  /** The balance pays again. */
  resetSelectedPaymentToken: () => EngineHolder.context.PredictController.selectPaymentToken(null),
};

/** What pays for a bet: the balance at the venue, or a token. */
export function usePredictPaymentToken() {
  const selectedPaymentToken = useSelector(selectPredictSelectedPaymentToken);
  return { selectedPaymentToken, isPredictBalanceSelected: selectedPaymentToken === null, ...CHANGES };
}

/** Takes the token that was chosen for a bet. The sheet then pays with it. */
export const usePredictPaymentTokenHandler = () => CHANGES.onPaymentTokenChange;
