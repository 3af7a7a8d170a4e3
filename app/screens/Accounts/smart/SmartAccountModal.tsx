import { Screen } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { SMART_ACCOUNT_MODAL_TEST_IDS, SwitchAccountModalSelectorIDs } from '../testIds';
import { SmartAccountNetworkList } from './SmartAccountNetworkList';

/** Makes an account a smart account, or an ordinary one again, network by network. */
export function SmartAccountModal() {
  const { goBack } = useNavigation();
  const { address } = useParams<{ address: Hex }>();
  return (
    <Screen
      testID={SMART_ACCOUNT_MODAL_TEST_IDS.CONTAINER}
      onBack={goBack}
      backButtonProps={{ testID: SwitchAccountModalSelectorIDs.SMART_ACCOUNT_BACK_BUTTON }}
    >
      <PageTitle
        title={strings('multichain_accounts.smart_account.title')}
        description={strings('multichain_accounts.smart_account.description')}
      />
      <SmartAccountNetworkList address={address} />
    </Screen>
  );
}
