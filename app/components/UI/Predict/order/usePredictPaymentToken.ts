import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectPredictSelectedPaymentToken } from '~/selectors/predictController';

type Token = { address: string; chainId?: string; symbol: string };

const CHANGES = {
  onPaymentTokenChange(token: Token | null | undefined): void {
    if (token) EngineHolder.context.PredictController.selectPaymentToken(token);
  },
  /** Selects the balance again. */
  resetSelectedPaymentToken: () => EngineHolder.context.PredictController.selectPaymentToken(null),
};

/** The selected payment method: the balance at the venue, or a token. */
export function usePredictPaymentToken() {
  const selectedPaymentToken = useSelector(selectPredictSelectedPaymentToken);
  return { selectedPaymentToken, isPredictBalanceSelected: selectedPaymentToken === null, ...CHANGES };
}

/** Returns the handler for a newly selected token, which the sheet then pays with. */
export const usePredictPaymentTokenHandler = () => CHANGES.onPaymentTokenChange;
