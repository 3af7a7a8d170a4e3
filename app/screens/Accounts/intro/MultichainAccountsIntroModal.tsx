/*
 * Introduces multichain accounts with a row of network avatars and two text sections, then offers
 * two ways on. One button leads to the account selector; the other sets a local flag that mounts
 * the scam warning sheet over this modal. The networks come from the store's EVM configurations,
 * so the picture reflects what this wallet has configured. Closing the sheet clears the flag and
 * leaves the modal where it was.
 */
import { AvatarNetwork, Button, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { getNetworkImageSource, isTestNet } from '~/util/networks';
import { MULTICHAIN_ACCOUNTS_INTRO_MODAL_TEST_IDS as ids } from '../testIds';
import { LearnMoreBottomSheet } from './LearnMoreBottomSheet';

/** Explains the difference between an account and a wallet. */
export function MultichainAccountsIntroModal() {
  const tw = useTailwind();
  const { navigate, goBack } = useNavigation<NavigationReference>();
  // The sheet is mounted only while this is true. Unmounting it on close throws its state away, so
  // its checkbox starts unticked at the next opening.
  const [isLearning, setIsLearning] = useState(false);
  // Test networks are dropped before the render takes the first eight, so they cannot use up a
  // place. With ten networks of which three are tests, seven avatars are drawn; with twelve and
  // three, eight are.
  const networks = Object.values(useSelector(selectEvmNetworkConfigurationsByChainId)).filter(
    ({ chainId }) => !isTestNet(chainId),
  );

  // `pop: true` goes back to an account selector that is already in the stack instead of pushing a
  // second one. The section numbers are `as const`, because the test ids and translation keys
  // built from them must have literal types.
  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.MODAL}
        onClose={goBack}
        closeButtonProps={{ testID: ids.CLOSE_BUTTON }}
        footer={
          <>
            <Button
              isFullWidth
              testID={ids.VIEW_ACCOUNTS_BUTTON}
              onPress={() => navigate(RouteNames.MULTICHAIN_ACCOUNTS.ACCOUNT_SELECTOR, {}, { pop: true })}
            >
              {strings('multichain_accounts.intro.view_accounts')}
            </Button>
            <Button isFullWidth testID={ids.LEARN_MORE_BUTTON} variant="secondary" onPress={() => setIsLearning(true)}>
              {strings('multichain_accounts.intro.learn_more')}
            </Button>
          </>
        }
      >
        <PageTitle titleTestID={ids.TITLE} title={strings('multichain_accounts.intro.title')} />
        <View
          testID={ids.IMAGE_PLACEHOLDER}
          style={tw('flex-row flex-wrap justify-center gap-4 rounded-xl bg-section p-8')}
        >
          {networks.slice(0, 8).map(({ chainId, name }) => (
            <AvatarNetwork key={chainId} size="xl" name={name} src={getNetworkImageSource({ chainId })} />
          ))}
        </View>
        {([1, 2] as const).map((number) => (
          <View key={number} style={tw('gap-1 pt-6')}>
            <Text testID={ids[`SECTION_${number}_TITLE`]} variant={TextVariant.HeadingSm} accessibilityRole="header">
              {strings(`multichain_accounts.intro.section_${number}_title`)}
            </Text>
            <Text testID={ids[`SECTION_${number}_DESCRIPTION`]} color={TextColor.TextAlternative}>
              {strings(`multichain_accounts.intro.section_${number}_description`)}
            </Text>
          </View>
        ))}
      </Screen>
      {isLearning ? <LearnMoreBottomSheet onClose={() => setIsLearning(false)} /> : null}
    </View>
  );
}
