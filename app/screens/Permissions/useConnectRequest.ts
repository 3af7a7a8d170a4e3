import {
  Caip25CaveatType,
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  getAccountNamespace,
  getAllScopesFromCaip25CaveatValue,
  getCaipAccountIdsFromCaip25CaveatValue,
  mergeCaip25CaveatValues,
  setNonSCACaipAccountIdsInCaip25CaveatValue,
  toCaip25Permission,
} from '@nembra/caip25';
import type { PermissionsRequest, RequestedPermissions } from '@nembra/permission-controller';
import { isNonEvmChainId, toEvmCaipChainId } from '@nembra/primitives';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import type { ConnectionPageMeta } from '~/core/RPCMethods';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';
import { selectEvmChainId } from '~/selectors/networkController';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { caipChainIdToHex, isTestNet } from '~/util/networks';
import { getApiAnalyticsProperties } from './getApiAnalyticsProperties';
import { getRequestSourceOfOrigin } from './getRequestSourceOfOrigin';
import { getCaip25PermissionsResponse, isNothing, readSelection, type Selection } from './selection';
import { useConnectables } from './useConnectables';
import { usePermittedValue } from './usePermittedValue';

/** The user's selection for a connection request, and the function that accepts it. */
export function useConnectRequest(request: PermissionsRequest) {
  const { metadata, permissions, added } = request;
  const remoteSessionId = (metadata.pageMeta as ConnectionPageMeta | undefined)?.analytics.remote_session_id;
  const { groups, networks, listAccounts, listNetworks } = useConnectables();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const held = usePermittedValue(metadata.origin);
  const requested = readValue(permissions);
  const addition = added && readValue(added);
  const isNetworkRequest = addition !== undefined && getCaipAccountIdsFromCaip25CaveatValue(addition).length === 0;
  const selectedGroupId = useSelector(selectSelectedAccountGroupId);
  const selectedChainId = toEvmCaipChainId(useSelector(selectEvmChainId));
  const [isLoading, setIsLoading] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);

  const [selection, setSelection] = useState<Selection>(() => {
    const allChainIds = networks.map(({ caipChainId }) => caipChainId);
    const asked = readSelection([requested, held], groups, allChainIds);
    const namesEvm = asked.chainIds.some((id) => !isNonEvmChainId(id));
    const wantsEvm = getAllScopesFromCaip25CaveatValue(requested).some(
      (scope) => getAccountNamespace(scope) === 'eip155',
    );
    // A site that names no network gets the wallet's selected one and all others except test networks.
    const usual = allChainIds.filter(
      (id) => !isNonEvmChainId(id) && (id === selectedChainId || !isTestNet(caipChainIdToHex(id))),
    );
    const chainIds = [...asked.chainIds, ...(namesEvm || (asked.chainIds.length > 0 && !wantsEvm) ? [] : usual)];
    // An imported account exists only on one kind of chain.
    const usableId = [selectedGroupId ?? '', ...groups.map(({ id }) => id)].find(
      (id) => !isNothing({ groupIds: [id], chainIds }, groups),
    );
    return { groupIds: asked.groupIds.length > 0 ? asked.groupIds : [usableId ?? selectedGroupId ?? ''], chainIds };
  });
  const accounts = listAccounts(selection);
  const chosenNetworks = listNetworks(selection.chainIds);

  /** Builds the permissions shown in the sheet, together with those that the site was granted since its request. */
  function buildAnswer(): RequestedPermissions {
    if (!isNetworkRequest) {
      // A page that asks for Ethereum later still waits for the notifications of its session on another chain.
      const sessionProperties = { ...held.sessionProperties, ...requested.sessionProperties };
      const isMultichainOrigin = held.isMultichainOrigin || requested.isMultichainOrigin;
      return getCaip25PermissionsResponse({ ...requested, isMultichainOrigin, sessionProperties }, selection, groups);
    }
    const merged = mergeCaip25CaveatValues({ ...requested, ...held }, addition);
    return toCaip25Permission(
      setNonSCACaipAccountIdsInCaip25CaveatValue(merged, getCaipAccountIdsFromCaip25CaveatValue(merged)),
    );
  }

  /** Resolves to whether the permissions were granted. */
  async function accept(): Promise<boolean> {
    setIsLoading(true);
    setHasFailed(false);
    try {
      await EngineHolder.context.PermissionController.acceptPermissionsRequest({
        ...request,
        permissions: { ...permissions, ...buildAnswer() },
      });
      trackEvent(
        createEventBuilder(KestlyticsEvents.CONNECT_REQUEST_COMPLETED)
          .addProperties({
            number_of_accounts: groups.length,
            number_of_accounts_connected: accounts.length,
            account_type: 'multichain',
            source: getRequestSourceOfOrigin(metadata.origin),
            request_source: getRequestSourceOfOrigin(metadata.origin),
            chain_id_list: [...selection.chainIds],
            referrer: metadata.origin,
            ...getApiAnalyticsProperties(!metadata.isEip1193Request),
            ...(remoteSessionId && { remote_session_id: remoteSessionId }),
          })
          .build(),
      );
      return true;
    } catch (error) {
      AppLogger.error(error, 'Error while trying to connect to a dApp.');
      setHasFailed(true);
      return false;
    } finally {
      setIsLoading(false);
    }
  }

  return {
    accounts,
    networks: chosenNetworks,
    selection,
    setSelection,
    /** The requested networks, if the site only asks for additional ones. */
    addedNetworks: isNetworkRequest ? listNetworks(getAllScopesFromCaip25CaveatValue(addition)) : undefined,
    isEmpty: isNetworkRequest
      ? listNetworks(getAllScopesFromCaip25CaveatValue(addition)).length === 0
      : isNothing(selection, groups),
    accept,
    isLoading,
    hasFailed,
  };
}

const readValue = (permissions: RequestedPermissions) =>
  permissions[Caip25EndowmentPermissionName]?.caveats?.find(({ type }) => type === Caip25CaveatType)
    ?.value as Caip25CaveatValue;
