import { Screen, TextButton } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { useParams } from '~/util/navigation/navUtils';
import { SMART_ACCOUNT_MODAL_TEST_IDS, SwitchAccountModalSelectorIDs } from '../testIds';
import { SmartAccountNetworkList } from './SmartAccountNetworkList';

/** Switches an account between smart and standard, on each network separately. */
export function SmartAccountModal() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const { address } = useParams<{ address: Hex }>();
  return (
    <Screen
      testID={SMART_ACCOUNT_MODAL_TEST_IDS.SAFE_AREA}
      onBack={goBack}
      backButtonProps={{ testID: SwitchAccountModalSelectorIDs.SMART_ACCOUNT_BACK_BUTTON }}
      headerEndAccessory={
        <TextButton
          testID={SwitchAccountModalSelectorIDs.SMART_ACCOUNT_LINK}
          onPress={() => navigate(...createWebviewNavDetails({ url: HelpLinks.SMART_ACCOUNTS }))}
        >
          {strings('multichain_accounts.intro.learn_more')}
        </TextButton>
      }
    >
      <View testID={SMART_ACCOUNT_MODAL_TEST_IDS.CONTAINER}>
        <PageTitle
          title={strings('multichain_accounts.smart_account.title')}
          description={strings('multichain_accounts.smart_account.description')}
        />
        <SmartAccountNetworkList address={address} />
      </View>
    </Screen>
  );
}
