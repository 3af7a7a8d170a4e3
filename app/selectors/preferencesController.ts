import { getDefaultPreferencesControllerState } from '@nembra/preferences-controller';
import { IPFS_DEFAULT_GATEWAY_URL } from '~/constants/network';
import type { RootState } from '~/store/types';

const initialState = getDefaultPreferencesControllerState();

export const selectPreferences = (state: RootState) =>
  state.engine.backgroundState.PreferencesController ?? initialState;

/** Whether amounts are drawn as dots. */
export const selectPrivacyMode = (state: RootState) => selectPreferences(state).privacyMode;
/** Whether an index is asked which NFTs the accounts own. */
export const selectUseNftDetection = (state: RootState) => selectPreferences(state).useNftDetection;
/** Whether pictures and films of NFTs are fetched, from whatever host their makers chose. */
export const selectDisplayNftMedia = (state: RootState) => selectPreferences(state).displayNftMedia;
export const selectTokenSortConfig = (state: RootState) => selectPreferences(state).tokenSortConfig;
export const selectShowTestNetworks = (state: RootState) => selectPreferences(state).showTestNetworks;
export const selectShowMultiRpcModal = (state: RootState) => selectPreferences(state).showMultiRpcModal;
export const selectUseSafeChainsListValidation = (state: RootState) =>
  selectPreferences(state).useSafeChainsListValidation;

/** Where files of IPFS are fetched from; nothing while the user has switched that off. */
export function selectIpfsGatewayUrl(state: RootState): string | undefined {
  const { isIpfsGatewayEnabled, ipfsGateway } = selectPreferences(state);
  return isIpfsGatewayEnabled ? ipfsGateway || IPFS_DEFAULT_GATEWAY_URL : undefined;
}
