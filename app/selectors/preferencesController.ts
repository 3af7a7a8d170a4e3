import { getDefaultPreferencesControllerState } from '@nembra/preferences-controller';
import { IPFS_DEFAULT_GATEWAY_URL } from '~/constants/network';
import type { RootState } from '~/store/types';

const initialState = getDefaultPreferencesControllerState();

export const selectPreferences = (state: RootState) =>
  state.engine.backgroundState.PreferencesController ?? initialState;

/** Whether amounts are hidden behind dots. */
export const selectPrivacyMode = (state: RootState) => selectPreferences(state).privacyMode;
/** Whether an indexing service is asked for the accounts' NFTs. */
export const selectUseNftDetection = (state: RootState) => selectPreferences(state).useNftDetection;
/** Whether pictures and videos of NFTs are loaded, which can come from any host. */
export const selectDisplayNftMedia = (state: RootState) => selectPreferences(state).displayNftMedia;
export const selectTokenSortConfig = (state: RootState) => selectPreferences(state).tokenSortConfig;
export const selectShowTestNetworks = (state: RootState) => selectPreferences(state).showTestNetworks;
export const selectShowMultiRpcModal = (state: RootState) => selectPreferences(state).showMultiRpcModal;
export const selectUseSafeChainsListValidation = (state: RootState) =>
  selectPreferences(state).useSafeChainsListValidation;

/** The IPFS gateway; undefined while the user has switched it off. */
export function selectIpfsGatewayUrl(state: RootState): string | undefined {
  const { isIpfsGatewayEnabled, ipfsGateway } = selectPreferences(state);
  return isIpfsGatewayEnabled ? ipfsGateway || IPFS_DEFAULT_GATEWAY_URL : undefined;
}
