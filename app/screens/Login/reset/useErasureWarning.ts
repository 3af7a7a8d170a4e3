import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectMultichainWallets } from '~/selectors/accountTreeController';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';

/** Says what the user needs to get the money back after the wallet is erased. */
export function useErasureWarning(): string {
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow);
  const hasSeveralPhrases = useSelector(selectMultichainWallets).length > 1;
  const warning = strings(isSocialLogin ? 'login.reset_wallet_warning_social' : 'login.reset_wallet_warning');
  return hasSeveralPhrases ? `${warning} ${strings('recovery_phrase.several')}` : warning;
}
