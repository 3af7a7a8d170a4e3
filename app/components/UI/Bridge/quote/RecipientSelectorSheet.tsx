/*
 * Lists the wallet's account groups that can receive on the destination token's chain and stores
 * the pressed one as the trade's destination address. The rows are derived from the store on each
 * render, and a press dispatches first and then closes the sheet through its ref. The marked row
 * comes from `selectDestWalletAddress`, so the default recipient is marked even before the user
 * has chosen one.
 */
import { AvatarAccount, type BottomSheetRef, ListItem } from '@nembra/design-system';
import { EthScope, formatChainIdToCaip, isSameAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setDestAddress } from '~/actions/bridge';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import {
  selectAccountGroupWithInternalAccounts,
  selectInternalAccountByAccountGroupAndScope,
  selectSelectedAccountGroupId,
} from '~/selectors/accountTreeController';
import { selectDestToken } from '~/selectors/bridge';
import { selectAvatarAccountType } from '~/selectors/settings';
import { renderShortAddress } from '~/util/address';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { selectDestWalletAddress } from './tradeRequest';

/** Selects the recipient, which must be one of the wallet's own accounts. */
export function RecipientSelectorSheet() {
  const navigation = useNavigation();
  const dispatch = useDispatch();
  const variant = useSelector(selectAvatarAccountType);
  const sheet = useRef<BottomSheetRef>(null);
  const chainId = useSelector(selectDestToken)?.chainId;
  const chosen = useSelector(selectDestWalletAddress) ?? '';
  const groups = useSelector(selectAccountGroupWithInternalAccounts);
  const findAccount = useSelector(selectInternalAccountByAccountGroupAndScope);
  const selectedId = useSelector(selectSelectedAccountGroupId);
  // Hidden groups and groups without an account on that chain give no row. Without a destination
  // token the list is empty.
  const recipients = groups.flatMap(({ id, metadata }) => {
    const address = chainId && findAccount(formatChainIdToCaip(chainId), id)?.address;
    return address && !metadata.hidden ? [{ id, name: metadata.name, address }] : [];
  });

  const choose = (id: string, address: string) => {
    // For the selected group, `undefined` is stored instead of its address.
    // `selectDestWalletAddress` then falls back to the selected account, so the recipient follows
    // a change of account or destination chain.
    dispatch(setDestAddress(id === selectedId ? undefined : address));
    sheet.current?.onCloseBottomSheet();
  };
  // The avatar prefers the group's Ethereum mainnet address, while the description shows the
  // address that will receive the tokens.
  return (
    <TitledSheet ref={sheet} title={strings('bridge.recipient')} goBack={() => goBackIfFocused(navigation)}>
      {recipients.map(({ id, name, address }) => (
        <ListItem
          key={id}
          avatar={
            <AvatarAccount
              address={findAccount(EthScope.Mainnet, id)?.address ?? address}
              variant={variant}
              size="lg"
            />
          }
          title={name}
          description={renderShortAddress(address)}
          isSelected={address === chosen || isSameAddress(address, chosen)}
          onPress={() => choose(id, address)}
        />
      ))}
    </TitledSheet>
  );
}
