import {
  Caip25CaveatType,
  Caip25EndowmentPermissionName,
  getAllScopesFromCaip25CaveatValue,
  isWalletScope,
} from '@nembra/caip25';
import { type CaipChainId, isNonEvmChainId, toEvmCaipChainId } from '@nembra/primitives';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { getCaip25Value } from '~/core/Permissions';
import { makeSelectDomainChainId } from '~/selectors/selectedNetworkController';
import type { RootState } from '~/store/types';
import { isDeepEqual } from '~/util/isDeepEqual';
import { isNothing, readSelection, type Selection, withSelection } from './selection';
import { useConnectables } from './useConnectables';
import { usePermittedValue } from './usePermittedValue';

/** A connected site's accounts and networks, with the changes that are not confirmed yet. */
export function useConnection(origin: string) {
  const connectables = useConnectables();
  const { groups, networks, listAccounts, listNetworks } = connectables;
  const value = usePermittedValue(origin);
  const [selectDomainChainId] = useState(makeSelectDomainChainId);
  const siteChainId = toEvmCaipChainId(useSelector((state: RootState) => selectDomainChainId(state, origin)));
  const [draft, setDraft] = useState<Selection>();

  const allChainIds = networks.map(({ caipChainId }) => caipChainId);
  const permitted = readSelection([value], groups, allChainIds);
  const selection = draft ?? permitted;
  const accounts = listAccounts(selection);
  const chosenNetworks = listNetworks(selection.chainIds);
  // The active network is always an EVM one; for other chains, a site names the network in each request.
  const permittedNetworks = listNetworks(permitted.chainIds).filter(isEvm);

  /** Saves all changes at once. If a site's active network is removed, it moves to one that it keeps. */
  function update(): void {
    const held = getCaip25Value(origin);
    if (!held) throw new Error('No existing permissions found');
    const others = getAllScopesFromCaip25CaveatValue(held).filter(
      (scope) => !isWalletScope(scope) && !allChainIds.includes(scope as CaipChainId),
    ) as CaipChainId[];
    const chosen = { ...selection, chainIds: [...selection.chainIds, ...others] };
    EngineHolder.context.PermissionController.updateCaveat(
      origin,
      Caip25EndowmentPermissionName,
      Caip25CaveatType,
      withSelection(held, chosen, groups),
    );
    setDraft(undefined);
  }

  return {
    isConnected: getAllScopesFromCaip25CaveatValue(value).length > 0,
    accounts,
    networks: chosenNetworks,
    permittedNetworks,
    otherNetworks: networks.filter(({ caipChainId }) => !permitted.chainIds.includes(caipChainId)).filter(isEvm),
    siteNetwork:
      permittedNetworks.length > 0 ? networks.find(({ caipChainId }) => caipChainId === siteChainId) : undefined,
    selection,
    setDraft,
    isChanged: draft !== undefined && !isDeepEqual(draft, permitted),
    isEmpty: isNothing(selection, groups),
    update,
  };
}

const isEvm = ({ caipChainId }: { caipChainId: CaipChainId }) => !isNonEvmChainId(caipChainId);
