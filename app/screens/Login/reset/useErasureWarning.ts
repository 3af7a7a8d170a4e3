import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectMultichainWallets } from '~/selectors/accountTreeController';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { selectStartupFailure } from '~/selectors/user';

/** Says what the user needs to get the money back after the wallet is erased. */
export function useErasureWarning(): string {
  // A wallet whose keys are lost does not start, so the store lacks the state of its social login.
  const isLostSocialWallet = useSelector(selectStartupFailure) === 'social-vault-lost';
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow) || isLostSocialWallet;
  const hasSeveralPhrases = useSelector(selectMultichainWallets).length > 1;
  const warning = strings(isSocialLogin ? 'login.reset_wallet_warning_social' : 'login.reset_wallet_warning');
  return hasSeveralPhrases ? `${warning} ${strings('recovery_phrase.several')}` : warning;
}
