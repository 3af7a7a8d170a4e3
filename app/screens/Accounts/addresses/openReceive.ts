import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectSelectedAccountGroup } from '~/selectors/accountTreeController';
import type { RootState } from '~/store/types';
import { AddressListViewedSource } from '../analytics';
import { createAddressListNavigationDetails } from './navigationDetails';

/** Shows the selected account's addresses. */
export function openReceive(navigate: NavigationReference['navigate'], state: RootState): void {
  const group = selectSelectedAccountGroup(state);
  if (!group) return;
  const source = AddressListViewedSource.RECEIVE_BUTTON;
  const title = `${strings('homepage.actions.receive')} / ${group.metadata.name}`;
  navigate(...createAddressListNavigationDetails({ groupId: group.id, title, source }));
}
