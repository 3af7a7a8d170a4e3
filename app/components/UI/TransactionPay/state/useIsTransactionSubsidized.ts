import { useSelector } from 'react-redux';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectRelayFixedSpread } from '~/selectors/featureFlagController/pay';
import { isSubsidizedRoute } from '~/util/pay';
import { useTransactionPayRequiredTokens, useTransactionPayToken } from './payData';

/** Whether converting the paying token to the required one is free for the user. */
export function useIsTransactionSubsidized(): boolean {
  const routes = useSelector(selectRelayFixedSpread);
  const { payToken } = useTransactionPayToken();
  const required = useTransactionPayRequiredTokens()?.find(({ skipIfBalance }) => !skipIfBalance);
  const isSponsored = useTransactionMetadataRequest()?.isGasFeeSponsored === true;
  return isSponsored || Boolean(payToken && required && isSubsidizedRoute(routes, payToken, required));
}
