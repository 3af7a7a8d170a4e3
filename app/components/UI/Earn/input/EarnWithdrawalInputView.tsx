import { useParams } from '~/util/navigation/navUtils';
import { EARN_EXPERIENCES, type EarnTokenKey } from '../earnTokens/types';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { NoToken } from './NoToken';
import { TakeBackForm } from './TakeBackForm';
import { UnstakeForm } from './UnstakeForm';

/** Asks how much of what earns is taken back. */
export function EarnWithdrawalInputView() {
  const { token } = useParams<{ token: EarnTokenKey }>();
  const { earnToken } = useEarnToken(token);
  if (!earnToken?.isReceipt) return <NoToken />;
  const Form = earnToken.experience.type === EARN_EXPERIENCES.STABLECOIN_LENDING ? TakeBackForm : UnstakeForm;
  return <Form key={`${earnToken.chainId} ${earnToken.address}`} token={earnToken} />;
}
