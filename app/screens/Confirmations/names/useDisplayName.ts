import { areAddressesEqual, type Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectAccountGroupWithInternalAccounts, selectFullAccountGroupName } from '~/selectors/accountTreeController';
import { selectAddressBook } from '~/selectors/addressBookController';
import { selectIsTokenKnown } from '~/selectors/assets/vouchedAssets';
import { selectCardFeatureFlag } from '~/selectors/cardController';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectSingleTokenByAddressAndChainId } from '~/selectors/tokensController';
import type { RootState } from '~/store/types';
import { getOwnContractName } from '~/util/address';
import { TrustSignalDisplayState } from './trustSignals';
import { useERC20Tokens } from './useERC20Tokens';

export type DisplayName = { name?: string; image?: string; state: TrustSignalDisplayState };

/**
 * The known name of an address: the user's own account, a contact, one of our contracts or a listed token. A contract's
 * own name is ignored, even if the user holds its token, because a thief could choose it. Only contracts are looked up
 * online, never people.
 */
export function useDisplayName(address: string, chainId: Hex = '0x0', isContract = false): DisplayName {
  const petname = useSelector(
    (state: RootState) => selectOwnName(state, address) || selectContactName(state, address, chainId),
  );
  const known = useSelector((state: RootState) =>
    selectIsTokenKnown(state, address, chainId)
      ? selectSingleTokenByAddressAndChainId(state, address, chainId)
      : undefined,
  );
  const cardFlag = useSelector(selectCardFeatureFlag);
  const firstParty = getOwnContractName(address, chainId, cardFlag);
  const [listed] = useERC20Tokens(
    isContract && !petname && !firstParty && !known ? [{ value: address, variation: chainId }] : [],
  );
  if (petname) return { name: petname, state: TrustSignalDisplayState.Petname };
  if (firstParty) return { name: firstParty, state: TrustSignalDisplayState.Verified };
  const { name, image } = known ? { name: known.name ?? known.symbol, image: known.image } : (listed ?? {});
  return { name, image, state: name ? TrustSignalDisplayState.Recognized : TrustSignalDisplayState.Unknown };
}

function selectOwnName(state: RootState, address: string): string | undefined {
  // The money account belongs to no account group.
  if (areAddressesEqual(selectPrimaryMoneyAccount(state)?.address, address)) return strings('pay.money_account');
  const group = selectAccountGroupWithInternalAccounts(state).find(({ accounts }) =>
    accounts.some((account) => areAddressesEqual(account.address, address)),
  );
  return selectFullAccountGroupName(state, group?.id);
}

function selectContactName(state: RootState, address: string, chainId: Hex): string | undefined {
  return Object.values(selectAddressBook(state)[chainId] ?? {}).find((contact) =>
    areAddressesEqual(contact.address, address),
  )?.name;
}
