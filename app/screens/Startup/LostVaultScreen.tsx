import { HelpText } from '@nembra/design-system';
import { useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { retryStartup } from '~/actions/user';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { useErasureWarning } from '~/screens/Login';
import { selectStartupFailure } from '~/selectors/user';
import { AppLogger } from '~/util/logger';
import { eraseLostWallet } from './eraseLostWallet';

/** Covers the app if the vault is damaged and has no backup: the recovery phrase or the social login restores it. */
export function LostVaultScreen() {
  const dispatch = useDispatch();
  const warning = useErasureWarning();
  const isSocial = useSelector(selectStartupFailure) === 'social-vault-lost';
  const [step, setStep] = useState<'explaining' | 'asking' | 'erasing' | 'failed'>('explaining');

  async function erase(): Promise<void> {
    setStep('erasing');
    try {
      dispatch(retryStartup({ wasErased: await eraseLostWallet() }));
    } catch (error) {
      AppLogger.error(error, 'The wallet could not be reset');
      setStep('failed');
    }
  }

  if (step === 'explaining') {
    return (
      <NoticeScreen
        key="explanation"
        severity="danger"
        title={strings('startup.lost_title')}
        description={strings(isSocial ? 'startup.lost_description_social' : 'startup.lost_description')}
      >
        <NoticeAction
          label={strings('startup.erase_and_import')}
          variant="secondary"
          isDanger
          onPress={() => setStep('asking')}
        />
      </NoticeScreen>
    );
  }
  return (
    <NoticeScreen key="warning" severity="danger" title={strings('login.are_you_sure')} description={warning}>
      {step === 'failed' ? <HelpText severity="danger">{strings('login.reset_failed')}</HelpText> : null}
      <NoticeAction label={strings('login.erase_my')} isDanger isLoading={step === 'erasing'} onPress={erase} />
      {/* Cancel takes the place of the previous button, so that a double tap erases nothing. */}
      <NoticeAction
        label={strings('login.cancel')}
        variant="secondary"
        isDisabled={step === 'erasing'}
        onPress={() => setStep('explaining')}
      />
    </NoticeScreen>
  );
}
