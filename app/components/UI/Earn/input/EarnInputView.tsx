import { useParams } from '~/util/navigation/navUtils';
import { EARN_EXPERIENCES, type EarnTokenKey } from '../earnTokens/types';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { TrxStakeForm } from '../tron/TrxStakeForm';
import { LendForm } from './LendForm';
import { NoToken } from './NoToken';
import { StakeForm } from './StakeForm';

const FORMS = {
  [EARN_EXPERIENCES.POOLED_STAKING]: StakeForm,
  [EARN_EXPERIENCES.TRX_STAKING]: TrxStakeForm,
  [EARN_EXPERIENCES.STABLECOIN_LENDING]: LendForm,
};

/** Asks how much is staked or lent. */
export function EarnInputView() {
  const { token } = useParams<{ token: EarnTokenKey }>();
  const { earnToken } = useEarnToken(token);
  if (!earnToken || earnToken.isReceipt) return <NoToken />;
  const Form = FORMS[earnToken.experience.type];
  // Digits that were typed for one token mean something else for another.
  return <Form key={`${earnToken.chainId} ${earnToken.address}`} token={earnToken} />;
}
