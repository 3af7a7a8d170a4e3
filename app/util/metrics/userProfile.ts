/*
 * Names the user traits for analytics and builds their current values from the Redux state.
 * UserProfileProperty supplies both the keys and the ON and OFF values. The state is read at each
 * call, so the result is a snapshot.
 */
import { ReduxService } from '~/core/redux/ReduxService';

/** The names of user traits in analytics. Never change a value: reports depend on it. */
export const UserProfileProperty = {
  CHAIN_IDS: 'chain_id_list',
  CURRENT_CURRENCY: 'current_currency',
  NFT_AUTODETECTION: 'nft_autodetection',
  ENABLE_OPENSEA_API: 'enable_opensea_api',
  HAS_MARKETING_CONSENT: 'has_marketing_consent',
  CANONICAL_PROFILE_ID: 'canonical_profile_id',
  /** The value of a setting that is on. */
  ON: 'ON',
  OFF: 'OFF',
} as const;

export function UserSettingsAnalyticsMetaData() {
  const { engine, security, user } = ReduxService.store.getState();
  const { AssetsController, PreferencesController } = engine?.backgroundState ?? {};
  // Marketing consent is sent as a boolean, while the other switches become ON or OFF.
  return {
    theme: user?.appTheme,
    [UserProfileProperty.CURRENT_CURRENCY]: AssetsController?.selectedCurrency,
    [UserProfileProperty.NFT_AUTODETECTION]: toTrait(PreferencesController?.useNftDetection),
    [UserProfileProperty.ENABLE_OPENSEA_API]: toTrait(PreferencesController?.displayNftMedia),
    [UserProfileProperty.HAS_MARKETING_CONSENT]: Boolean(security?.dataCollectionForMarketing),
    token_detection_enable: toTrait(PreferencesController?.useTokenDetection),
  };
}

/**
 * An undefined setting, as when the engine state is absent, is reported as OFF.
 */
function toTrait(isOn: boolean | undefined): 'ON' | 'OFF' {
  return isOn ? UserProfileProperty.ON : UserProfileProperty.OFF;
}
