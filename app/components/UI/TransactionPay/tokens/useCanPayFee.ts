import { isSameHex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import {
  useHasInsufficientBalance,
  useIsGaslessSupported,
  useIsGasSponsored,
  useTransactionMetadataRequest,
  useTransactionPayingAccount,
} from '~/screens/Confirmations';
import { selectIsRelayExecuteEnabled } from '~/selectors/featureFlagController/pay';
import { type PayToken, selectPayTokens } from '~/selectors/payTokens';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { isMatchingPayToken, type PayTokenReference } from '~/util/pay';

/**
 * Whether the network fee of a payment with a token can be paid: in the coin of the token's chain, or by a relay that
 * takes its fee in the token.
 */
export function useCanPayFee(requiredToken: PayTokenReference): (token: PayToken) => boolean {
  const { chainId, txParams } = useTransactionMetadataRequest() ?? {};
  const sender = txParams?.from;
  const payer = useTransactionPayingAccount();
  const held = useSelector((state: RootState) => selectPayTokens(state, payer));
  const { hasInsufficientBalance } = useHasInsufficientBalance({ ignoreGasFeeToken: true });
  const isSponsored = useIsGasSponsored();
  const { isSupported, pending } = useIsGaslessSupported();
  const isRelayEnabled = useSelector(selectIsRelayExecuteEnabled);
  return (token) => {
    // Any payment on the transaction's own chain costs about as much as the transaction itself, or more.
    const hasTooFewCoins = hasInsufficientBalance && token.chainId === chainId && isSameHex(payer, sender);
    if (!hasTooFewCoins && held.some((coin) => coin.isNative && coin.chainId === token.chainId)) return true;
    // The required token is sent with the transaction itself. Any other one goes to a payment service.
    const isSentDirectly = isSameHex(payer, sender) && isMatchingPayToken(requiredToken, token);
    // A proposed token stays once there is an amount, so the required one is not given up before the relay has answered.
    return isSentDirectly
      ? isSponsored || isSupported || pending
      : isRelayEnabled && payer !== undefined && !isHardwareAccount(payer);
  };
}
