import { useParams } from '~/util/navigation/navUtils';
import { EARN_EXPERIENCES, type EarnTokenKey } from '../earnTokens/types';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { TrxUnstakeForm } from '../tron/TrxUnstakeForm';
import { NoToken } from './NoToken';
import { TakeBackForm } from './TakeBackForm';
import { UnstakeForm } from './UnstakeForm';

const FORMS = {
  [EARN_EXPERIENCES.POOLED_STAKING]: UnstakeForm,
  [EARN_EXPERIENCES.TRX_STAKING]: TrxUnstakeForm,
  [EARN_EXPERIENCES.STABLECOIN_LENDING]: TakeBackForm,
};

/** Asks for the amount to unstake or withdraw. */
export function EarnWithdrawalInputView() {
  const { token } = useParams<{ token: EarnTokenKey }>();
  const { earnToken } = useEarnToken(token);
  if (!earnToken?.isReceipt) return <NoToken />;
  const Form = FORMS[earnToken.experience.type];
  return <Form key={`${earnToken.chainId} ${earnToken.address}`} token={earnToken} />;
}
