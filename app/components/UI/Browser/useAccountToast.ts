/*
 * Compares the host of each newly shown address with the last one and, when it differs, looks up
 * the site's permitted accounts and shows the most recently selected in a toast. The effect
 * depends on the address alone; the effect event reads the current avatar type without making a
 * change of it trigger a toast.
 */
import { getCaipAccountIdsFromCaip25CaveatValue, readAccountId } from '@nembra/caip25';
import { useContext, useEffect, useEffectEvent, useRef } from 'react';
import { useSelector } from 'react-redux';
import { ToastContext, ToastVariants } from '~/component-library/components/Toast';
import { EngineHolder } from '~/core/Engine/holder';
import { getCaip25Value, sortMultichainAccountsByLastSelected } from '~/core/Permissions';
import { strings } from '~/locales/i18n';
import { selectAvatarAccountType } from '~/selectors/settings';
import { getHost, getOrigin } from '~/util/browser';

/** Shows a toast with the account that a connected site sees, when the user switches to that site. */
export function useAccountToast(shownUrl: string | undefined): void {
  const { toastRef } = useContext(ToastContext);
  const accountAvatarType = useSelector(selectAvatarAccountType);
  const previousHost = useRef<string>(undefined);

  const tell = useEffectEvent((url: string) => {
    const host = getHost(url);
    if (host === previousHost.current) return;
    // Stored before the permission check, so sites without an account count too. Going from one
    // page of a connected site to another shows nothing, but leaving for a second site and
    // returning shows the toast again.
    previousHost.current = host;
    const value = getCaip25Value(getOrigin(url) ?? '');
    const [accountId] = value
      ? sortMultichainAccountsByLastSelected(getCaipAccountIdsFromCaip25CaveatValue(value))
      : [];
    const address = accountId && readAccountId(accountId)?.address;
    if (!address) return;
    toastRef?.current?.showToast({
      variant: ToastVariants.Account,
      labelOptions: [{ label: `${getAccountName(address)} `, isBold: true }, { label: strings('toast.now_active') }],
      accountAddress: address,
      accountAvatarType,
    });
  });
  useEffect(() => {
    if (shownUrl) tell(shownUrl);
  }, [shownUrl]);
}

/**
 * Prefers the name of the account's group to that of the account. With `||`, an empty group name
 * also falls through, and an unknown address ends as an empty string.
 */
function getAccountName(address: string): string {
  const { AccountsController, AccountTreeController } = EngineHolder.context;
  const account = AccountsController.getAccountByAddress(address);
  const groupId = account && AccountTreeController.getAccountContext(account.id)?.groupId;
  const group = groupId && AccountTreeController.getAccountGroupObject(groupId);
  return (group ? group.metadata.name : '') || account?.metadata.name || '';
}
