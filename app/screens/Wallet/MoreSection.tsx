import { ActionListItem, Text, TextVariant } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import {
  HomepageMoreSelectorsIDs,
  type HomepageSectionProps,
  HomepageSectionWrapper,
  homepageSectionTitleTestId,
} from '~/components/UI/Homepage';
import { TOKEN_LIST_LINKS } from '~/components/UI/Tokens';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createWebviewNavDetails } from '~/screens/WebPage';

const { MODAL, SHEET } = RouteNames;

/** Links at the end of the home screen to features that are not shown above. */
export function MoreSection(section: HomepageSectionProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const { addToken } = TOKEN_LIST_LINKS;
  return (
    <HomepageSectionWrapper
      {...section}
      enabled
      viewed
      isLoading={false}
      isEmpty={false}
      itemCount={addToken ? 4 : 3}
      analyticsName="more"
    >
      <View testID={HomepageMoreSelectorsIDs.HOMEPAGE_MORE_SECTION}>
        <Text
          variant={TextVariant.HeadingSm}
          accessibilityRole="header"
          testID={homepageSectionTitleTestId('more')}
          twClassName="pb-2"
        >
          {strings('homepage.more')}
        </Text>
        <ActionListItem
          iconName="Apps"
          label={strings('wallet.actions.title')}
          onPress={() => navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.WALLET_ACTIONS })}
          testID={HomepageMoreSelectorsIDs.ALL_ACTIONS_BUTTON}
        />
        {addToken ? (
          <ActionListItem
            iconName="Add"
            label={strings('wallet.add_token')}
            onPress={() => addToken(navigate)}
            testID={HomepageMoreSelectorsIDs.IMPORT_TOKEN_BUTTON}
          />
        ) : null}
        <ActionListItem
          iconName="Image"
          label={strings('wallet.add_collectibles')}
          onPress={() => navigate(RouteNames.ADD_CUSTOM_COLLECTIBLE)}
          testID={HomepageMoreSelectorsIDs.IMPORT_NFT_BUTTON}
        />
        <ActionListItem
          iconName="Help"
          label={strings('app_settings.contact_support')}
          onPress={() => navigate(...createWebviewNavDetails({ url: HelpLinks.SUPPORT }))}
          testID={HomepageMoreSelectorsIDs.HOMEPAGE_MORE_CONTACT_SUPPORT_BUTTON}
        />
      </View>
    </HomepageSectionWrapper>
  );
}
