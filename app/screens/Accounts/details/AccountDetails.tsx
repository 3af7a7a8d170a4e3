/*
 * Shows one account with its name and address, and rows to rename it, share its address or open it
 * in an explorer. The route's `accountId` picks the account, while `groupId` picks the name and is
 * handed to the rename and share steps. The content hangs on the account being found: without one,
 * only the screen with its back button remains.
 */
import { Screen, SectionDivider } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectAccountGroupById } from '~/selectors/accountTreeController';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { shareAddress, viewOnExplorer } from '../actions/addressActions';
import { AccountActionsBottomSheetSelectorsIDs as actionIds, AccountDetailsIds as ids } from '../testIds';
import { AccountInfo } from './AccountInfo';
import { AccountRows } from './AccountRows';
import { DetailsRow } from './DetailsRow';
import { useHeldAccount } from './useKeyringId';

export function AccountDetails() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const { accountId, groupId } = useParams<{ accountId: string; groupId: string }>();
  // Can be missing, so the rows are drawn only inside the check below; `shareAddress` reads `type`
  // and `scopes` from it unchecked.
  const account = useHeldAccount(accountId);
  // The group's name comes first; the account's own name fills in when the group isn't found.
  // Selecting the string rather than the group spares a render when other parts of the group
  // change.
  const name = useSelector((state: RootState) => selectAccountGroupById(state, groupId)?.metadata.name);
  return (
    <Screen onBack={goBack} backButtonProps={{ testID: ids.BACK_BUTTON }}>
      {account ? (
        <>
          <PageTitle title={name ?? account.metadata.name} />
          <AccountInfo address={account.address} />
          <DetailsRow
            testID={actionIds.EDIT_ACCOUNT}
            label={strings('account_actions.rename')}
            onPress={() => navigate(RouteNames.MULTICHAIN_ACCOUNTS.EDIT_ACCOUNT_NAME, { groupId })}
          />
          <DetailsRow
            testID={actionIds.SHARE_ADDRESS}
            label={strings('account_actions.share_address')}
            onPress={() => shareAddress({ account, groupId, navigate })}
          />
          <DetailsRow
            testID={actionIds.VIEW_ETHERSCAN}
            label={strings('multichain_accounts.share_address.view_on_explorer')}
            onPress={() => viewOnExplorer({ account, navigate })}
          />
          <SectionDivider />
          <AccountRows account={account} groupId={groupId} />
        </>
      ) : null}
    </Screen>
  );
}
