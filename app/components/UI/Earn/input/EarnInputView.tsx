import { useParams } from '~/util/navigation/navUtils';
import { EARN_EXPERIENCES, type EarnTokenKey } from '../earnTokens/types';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { LendForm } from './LendForm';
import { NoToken } from './NoToken';
import { StakeForm } from './StakeForm';

/** Asks how much is staked or lent. */
export function EarnInputView() {
  const { token } = useParams<{ token: EarnTokenKey }>();
  const { earnToken } = useEarnToken(token);
  if (!earnToken || earnToken.isReceipt) return <NoToken />;
  const Form = earnToken.experience.type === EARN_EXPERIENCES.STABLECOIN_LENDING ? LendForm : StakeForm;
  // Digits that were typed for one token mean something else for another.
  return <Form key={`${earnToken.chainId} ${earnToken.address}`} token={earnToken} />;
}
