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

/** Asks for the amount to stake or lend. */
export function EarnInputView() {
  const { token } = useParams<{ token: EarnTokenKey }>();
  const { earnToken } = useEarnToken(token);
  if (!earnToken || earnToken.isReceipt || earnToken.experience.isClosed) return <NoToken />;
  const Form = FORMS[earnToken.experience.type];
  // The key resets the form for another token: the typed digits would mean a different amount.
  return <Form key={`${earnToken.chainId} ${earnToken.address}`} token={earnToken} />;
}
