import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { Button, Screen, Text, TextColor, TextVariant, useControlWords, useTailwind } from '@nembra/design-system';
import { useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { refreshAccountActivity } from '~/core/Wallets';
import { useBackButton } from '~/hooks/useBackButton';
import { useSyncSRPs } from '~/hooks/useSyncSRPs';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectAccountGroupWithInternalAccounts, selectSelectedAccountGroup } from '~/selectors/accountTreeController';
import { useAnalytics } from '~/util/analytics';
import { MultichainAccountActions } from '../actions/MultichainAccountActions';
import { abandonCreateMultichainAccountTrace } from '../list/AccountListFooter';
import { MultichainAccountSelectorList } from '../list/MultichainAccountSelectorList';
import { useFirstBalances } from '../list/useFirstBalances';
import { AddWalletTestIds } from '../testIds';
import { MultichainAddWalletActions } from './MultichainAddWalletActions';

export const AccountSelectorScreens = {
  AccountSelector: 'AccountSelector',
  MultichainAddWalletActions: 'MultichainAddWalletActions',
} as const;
export type AccountSelectorScreens = (typeof AccountSelectorScreens)[keyof typeof AccountSelectorScreens];

export type AccountSelectorParams = { onSelectAccount?: (accountGroup: AccountGroupObject) => void };

export function createAccountSelectorNavDetails(params: AccountSelectorParams = {}) {
  return [RouteNames.MULTICHAIN_ACCOUNTS.ACCOUNT_SELECTOR, params] as const;
}

/** All accounts. Choosing one selects it for the whole app. */
export function AccountSelectorScreen() {
  const tw = useTailwind();
  const words = useControlWords();
  const navigation = useNavigation<NavigationReference>();
  const params = useRoute().params as AccountSelectorParams | undefined;
  const { trackEvent, createEventBuilder } = useAnalytics();
  const selectedAccountGroup = useSelector(selectSelectedAccountGroup);
  const numberOfAccounts = useSelector(selectAccountGroupWithInternalAccounts).length;
  const [innerScreen, setInnerScreen] = useState<AccountSelectorScreens>(AccountSelectorScreens.AccountSelector);
  const [menuGroupId, setMenuGroupId] = useState<string>();
  const selectedAccountGroups = useMemo(
    () => (selectedAccountGroup ? [selectedAccountGroup] : []),
    [selectedAccountGroup],
  );
  const showList = useCallback(() => setInnerScreen(AccountSelectorScreens.AccountSelector), []);
  const backToList = useCallback(() => {
    showList();
    return true;
  }, [showList]);
  const openMenu = useCallback(({ id }: AccountGroupObject) => setMenuGroupId(id), []);

  // An account added from a device becomes the selected one: return to the list, which shows it.
  const selectedId = selectedAccountGroup?.id;
  const [lastSelectedId, setLastSelectedId] = useState(selectedId);
  if (lastSelectedId !== selectedId) {
    setLastSelectedId(selectedId);
    showList();
  }

  useFirstBalances();
  useSyncSRPs();
  useEffect(refreshAccountActivity, []);
  useEffect(() => abandonCreateMultichainAccountTrace, []);
  useBackButton(innerScreen === AccountSelectorScreens.AccountSelector ? undefined : backToList);

  const selectAccount = (accountGroup: AccountGroupObject) => {
    EngineHolder.context.AccountTreeController.setSelectedAccountGroup(accountGroup.id);
    params?.onSelectAccount?.(accountGroup);
    navigation.goBack();
    trackEvent(
      createEventBuilder(KestlyticsEvents.SWITCHED_ACCOUNT)
        .addProperties({ source: 'Wallet Tab', number_of_accounts: numberOfAccounts })
        .build(),
    );
  };

  if (innerScreen === AccountSelectorScreens.MultichainAddWalletActions) {
    return (
      <Screen
        testID={AddWalletTestIds.SCREEN}
        onBack={showList}
        backButtonProps={{ testID: AddWalletTestIds.BACK_BUTTON }}
      >
        <Heading>{strings('multichain_accounts.add_wallet')}</Heading>
        <MultichainAddWalletActions onNavigate={navigation.navigate} />
      </Screen>
    );
  }
  return (
    <View style={tw('flex-1')}>
      <Screen
        onBack={navigation.goBack}
        backButtonProps={{ iconName: 'Close', accessibilityLabel: words.close }}
        isScrollable={false}
        hasGutter={false}
        footer={
          <Button
            isFullWidth
            testID={AddWalletTestIds.OPEN_BUTTON}
            variant="secondary"
            onPress={() => setInnerScreen(AccountSelectorScreens.MultichainAddWalletActions)}
          >
            {strings('multichain_accounts.add_wallet')}
          </Button>
        }
      >
        <View style={tw('px-6')}>
          <Heading description={strings('multichain_accounts.amounts_scope')}>
            {strings('multichain_accounts.accounts')}
          </Heading>
        </View>
        <MultichainAccountSelectorList
          selectedAccountGroups={selectedAccountGroups}
          onSelectAccount={selectAccount}
          onOpenMenu={openMenu}
        />
      </Screen>
      {menuGroupId ? (
        <MultichainAccountActions accountGroupId={menuGroupId} onClose={() => setMenuGroupId(undefined)} />
      ) : null}
    </View>
  );
}

function Heading({ children, description }: { children: string; description?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-1 pb-6')}>
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header">
        {children}
      </Text>
      {description ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {description}
        </Text>
      ) : null}
    </View>
  );
}
