import { BannerAlert, Button, ButtonRow, HelpText, Screen, Text, TextColor, toast } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { AppLogger } from '~/util/logger';
import { AccountInfo } from '../details/AccountInfo';
import { resetToWalletHome } from '../resetToWalletHome';
import { MultichainDeleteAccountSelectors as ids } from '../testIds';

export type RemovalScreenProps = {
  name: string;
  /** What will be removed. */
  description: string;
  /** Tells wallets or accounts with the same name apart. */
  address: string;
  /** What cannot be recovered, if anything. */
  warning?: { title: string; description: string };
  /** The backup behind the social login keeps what is removed here. This replaces the warning. */
  isBackedUp: boolean;
  children: ReactNode;
  remove: () => Promise<void>;
};

/** Asks for a last confirmation before keys are removed from the phone. */
export function RemovalScreen({
  name,
  description,
  address,
  warning,
  isBackedUp,
  children,
  remove,
}: RemovalScreenProps) {
  const navigation = useNavigation<NavigationReference>();
  const notice = isBackedUp
    ? {
        title: strings('multichain_accounts.delete_account.backup_title'),
        description: strings('multichain_accounts.delete_account.backup_description'),
      }
    : warning;
  const [progress, setProgress] = useState<'idle' | 'working' | 'failed'>('idle');

  async function confirm(): Promise<void> {
    setProgress('working');
    try {
      await remove();
      toast({ title: strings('multichain_accounts.delete_account.removed', { name }), severity: 'success' });
      resetToWalletHome(navigation);
    } catch (error) {
      AppLogger.error(error, 'Keys could not be removed');
      setProgress('failed');
    }
  }

  return (
    <Screen
      testID={ids.DELETE_ACCOUNT_CONTAINER}
      onBack={navigation.goBack}
      footer={
        <>
          {progress === 'failed' ? (
            <HelpText severity="danger">{strings('multichain_accounts.delete_account.failed', { name })}</HelpText>
          ) : null}
          <ButtonRow>
            <Button
              isFullWidth
              testID={ids.DELETE_ACCOUNT_CANCEL_BUTTON}
              variant="secondary"
              isDisabled={progress === 'working'}
              onPress={navigation.goBack}
            >
              {strings('accounts.remove_account_alert_cancel_btn')}
            </Button>
            <Button
              isFullWidth
              testID={ids.DELETE_ACCOUNT_REMOVE_BUTTON}
              isDanger
              isLoading={progress === 'working'}
              onPress={confirm}
            >
              {strings('accounts.remove_account_alert_remove_btn')}
            </Button>
          </ButtonRow>
        </>
      }
    >
      <PageTitle title={strings('multichain_accounts.delete_account.question', { name })} />
      {/* Above the description, so that enlarged text does not push it out of sight. */}
      <AccountInfo address={address} />
      <Text color={TextColor.TextAlternative} twClassName="mb-4">
        {description}
      </Text>
      {notice ? (
        <BannerAlert
          {...notice}
          severity={isBackedUp ? 'info' : 'danger'}
          twClassName="mb-4"
          titleProps={{ testID: ids.DELETE_ACCOUNT_WARNING_TITLE }}
          descriptionProps={{ testID: ids.DELETE_ACCOUNT_WARNING_DESCRIPTION }}
        />
      ) : null}
      {children}
    </Screen>
  );
}
