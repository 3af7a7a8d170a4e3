/*
 * Builds the security page from links to other screens, switches that are bound right here, and
 * components that look after their own state. Most switches bound here read a value through a
 * selector and write it through the preferences controller or a Redux action, so their position
 * comes back from the store and is not kept in the page. The switch for basic functionality
 * differs: moving it only opens a sheet. A scrollToSection parameter brings the page to the data
 * group, whose layout is followed for a short time after opening.
 */
import { SectionDivider, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { type ScrollView, View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { setDeepLinkModalDisabled } from '~/actions/settings';
import { DestinationRow } from '~/components/UI/DestinationRow';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { hasPrivateKey } from '~/screens/Accounts';
import {
  selectSelectedAccountGroup,
  selectSelectedAccountGroupEvmInternalAccount,
} from '~/selectors/accountTreeController';
import { selectPreferences } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled, selectDeepLinkModalDisabled } from '~/selectors/settings';
import { useParams } from '~/util/navigation/navUtils';
import { toggleUseSafeChainsListValidation } from '~/util/networks';
import { SecurityOptionToggle } from '../controls/Setting';
import { SettingsPage } from '../controls/SettingsPage';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';
import { AutoLock } from './AutoLock';
import { BrowsingDataSetting } from './BrowsingDataSetting';
import { ClearPrivacyData } from './ClearPrivacyData';
import { DeleteKestlyticsData } from './DeleteKestlyticsData';
import { DeleteWalletSetting } from './DeleteWalletSetting';
import { IPFSGatewaySettings } from './IPFSGatewaySettings';
import { KestlyticsAndDataCollectionSection } from './KestlyticsAndDataCollectionSection';
import { LeaderboardSetting } from './LeaderboardSetting';
import { LoginOptionsSwitch } from './LoginOptionsSwitch';
import { PasskeySetting } from './PasskeySetting';
import { RememberMeSetting } from './RememberMeSetting';
import { WalletRecovery } from './WalletRecovery';

/**
 * For this long after the page was opened, a new layout of the data group may still move the page.
 */
const LOADING_MS = 2000;

/** Settings for unlocking the wallet, and for the outside services that it uses. */
export function SecuritySettings() {
  // Needed for the sheet of the basic functionality switch; the link rows get their route through
  // target instead.
  const { navigate } = useNavigation<NavigationReference>();
  const tw = useTailwind();
  const dispatch = useDispatch();
  // Only its presence counts. Whatever non-empty name is passed, the page goes to the data group,
  // since that is the one section that reports its position.
  const { scrollToSection } = useParams<{ scrollToSection?: string }>();
  // Filled by SettingsPage once the scroll view exists, hence the optional access in showSection.
  const scroll = useRef<ScrollView>(null);
  // The initialiser runs on the first render only, so later renders keep the same time and do not
  // prolong the scrolling.
  const [openedAt] = useState(() => Date.now());
  // One read for the switches that the preferences controller owns. They take their value from
  // here and write through controller() or a helper, never to this object.
  const preferences = useSelector(selectPreferences);
  // Undefined while no group is selected. The row for private keys is then left out, because its
  // route needs the id.
  const groupId = useSelector(selectSelectedAccountGroup)?.id;
  // Decides, together with the group id, about the row for private keys: without an EVM account in
  // the selected group, or with one for which hasPrivateKey says no, the row is missing.
  const account = useSelector(selectSelectedAccountGroupEvmInternalAccount);
  // A function, so that the holder is asked when a switch is moved. Rendering the page does not
  // touch the engine, and no old controller is kept between presses.
  const controller = () => EngineHolder.context.PreferencesController;

  // Receives the top of the data group at each of its layouts. With layouts 300 ms, 1900 ms and
  // 2500 ms after opening, the first two scroll and the third does not; exactly 2000 ms is already
  // too late. The value of y is relative to the parent view, so wrapping the group in another view
  // would send the page to the wrong place. The jump is not animated, so a correction does not
  // meet a movement that is still running.
  function showSection(y: number): void {
    // Content above the section grows while the page loads, so scroll again. Later changes must not move the page.
    if (scrollToSection && Date.now() - openedAt < LOADING_MS) scroll.current?.scrollTo({ y, animated: false });
  }

  // Some selectors are called within the JSX, so their rows must not become conditional: React
  // needs the same hooks in the same order at each render. The link rows take locale keys as label
  // and description, while the switches take texts that strings() has already translated. The
  // switch for the link question shows the reverse of its stored flag: a flag of true shows as
  // off, and turning the switch on dispatches false.
  return (
    <SettingsPage
      scrollRef={scroll}
      title={strings('app_settings.security_title')}
      testID={ids.SECURITY_SETTINGS_SCROLL}
      backButtonTestID={ids.BACK_BUTTON}
    >
      <GroupHeading title={strings('app_settings.group_protection')} />
      <DestinationRow
        label="reset_password.title"
        description="reset_password.row_description"
        iconName="Lock"
        target={[RouteNames.SETTINGS.CHANGE_PASSWORD]}
        testID={ids.CHANGE_PASSWORD_ROW}
      />
      <AutoLock />
      <LoginOptionsSwitch />
      <RememberMeSetting />
      <PasskeySetting />
      <SectionDivider />
      <DestinationRow
        label="protect_your_wallet.menu_entry"
        description="protect_your_wallet.description"
        iconName="SecurityKey"
        target={['SetPasswordFlow', { screen: 'AccountBackupStep1', params: { settingsBackup: true } }]}
        selectIsVisible={(state) => !state.user.seedphraseBackedUp}
        testID={ids.PROTECT_YOUR_WALLET}
      />
      <WalletRecovery />
      {groupId && account && hasPrivateKey(account) ? (
        <DestinationRow
          label="multichain_accounts.private_key_list.title"
          description="app_settings.private_key_description"
          iconName="Key"
          target={[RouteNames.MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST, { groupId }]}
          testID={ids.SHOW_PRIVATE_KEY}
        />
      ) : null}
      <SectionDivider />
      <DestinationRow
        label="remote_apps.title"
        description="remote_apps.description"
        iconName="Connect"
        target={[RouteNames.SETTINGS.CONNECTED_APPS]}
        testID={ids.SDK_SECTION}
      />
      <SectionDivider />
      <GroupHeading title={strings('app_settings.group_services')} />
      <SecurityOptionToggle
        switchTestID={ids.BASIC_FUNCTIONALITY_TOGGLE}
        title={strings('app_settings.basic_functionality.title')}
        description={strings('app_settings.basic_functionality.description')}
        value={useSelector(selectBasicFunctionalityEnabled)}
        onOptionUpdated={() =>
          navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.BASIC_FUNCTIONALITY })
        }
      />
      <SecurityOptionToggle
        switchTestID={ids.SECURITY_ALERTS_TOGGLE}
        title={strings('app_settings.security_alerts')}
        description={strings('app_settings.security_alerts_desc')}
        value={preferences.securityAlertsEnabled}
        onOptionUpdated={(isOn) => controller().setSecurityAlertsEnabled(isOn)}
      />
      <SecurityOptionToggle
        title={strings('app_settings.simulations_title')}
        description={strings('app_settings.simulations_desc')}
        value={preferences.useTransactionSimulations}
        onOptionUpdated={(isOn) => controller().setUseTransactionSimulations(isOn)}
      />
      <SecurityOptionToggle
        testID={ids.USE_SAFE_CHAINS_LIST_VALIDATION}
        switchTestID={ids.DISPLAY_SAFE_CHAINS_LIST_VALIDATION}
        title={strings('app_settings.network_details_check')}
        description={strings('wallet.network_check_validation_desc')}
        value={preferences.useSafeChainsListValidation}
        onOptionUpdated={toggleUseSafeChainsListValidation}
      />
      <SecurityOptionToggle
        testID={ids.BATCH_BALANCE_REQUESTS_SECTION}
        switchTestID={ids.SECURITY_PRIVACY_MULTI_ACCOUNT_BALANCES_TOGGLE_ID}
        title={strings('app_settings.batch_balance_requests_title')}
        description={strings('app_settings.batch_balance_requests_description')}
        value={preferences.isMultiAccountBalancesEnabled}
        onOptionUpdated={(isOn) => controller().setIsMultiAccountBalancesEnabled(isOn)}
      />
      <SecurityOptionToggle
        switchTestID={ids.LINK_QUESTION_SWITCH}
        title={strings('app_settings.link_question_title')}
        description={strings('app_settings.link_question_desc')}
        value={!useSelector(selectDeepLinkModalDisabled)}
        onOptionUpdated={(isOn) => dispatch(setDeepLinkModalDisabled(!isOn))}
      />
      <LeaderboardSetting />
      <SecurityOptionToggle
        switchTestID={ids.NFT_DISPLAY_MEDIA_TOGGLE}
        title={strings('app_settings.nft_media')}
        description={strings('app_settings.nft_media_desc')}
        value={preferences.displayNftMedia}
        onOptionUpdated={(isOn) => controller().setDisplayNftMedia(isOn)}
      />
      <SecurityOptionToggle
        switchTestID={ids.NFT_DETECTION_TOGGLE}
        title={strings('app_settings.nft_detection')}
        description={strings('app_settings.nft_detection_desc')}
        value={preferences.useNftDetection}
        onOptionUpdated={(isOn) => controller().setUseNftDetection(isOn)}
      />
      <IPFSGatewaySettings />
      <SectionDivider />
      {/* A link may scroll to this setting. */}
      <View style={tw('gap-6')} onLayout={({ nativeEvent }) => showSection(nativeEvent.layout.y)}>
        <GroupHeading title={strings('app_settings.group_data')} />
        <KestlyticsAndDataCollectionSection />
      </View>
      <DeleteKestlyticsData />
      <BrowsingDataSetting />
      <ClearPrivacyData />
      <SectionDivider />
      <DeleteWalletSetting />
    </SettingsPage>
  );
}

/**
 * The header role lets a screen reader announce the title as a heading; without it the groups
 * would sound like plain text.
 */
const GroupHeading = ({ title }: { title: string }) => (
  <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
    {title}
  </Text>
);
