import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectDisplayNftMedia } from '~/selectors/preferencesController';
import { useAnalytics } from '~/util/analytics';
import { UserProfileProperty } from '~/util/metrics/userProfile';

/** Enables automatic detection of NFTs, and the display of their media. */
export function useAllowNftDetection(): () => void {
  const { identify } = useAnalytics();
  const showsMedia = useSelector(selectDisplayNftMedia);
  return () => {
    const { PreferencesController } = EngineHolder.context;
    const { ENABLE_OPENSEA_API, NFT_AUTODETECTION, ON } = UserProfileProperty;
    if (!showsMedia) PreferencesController.setDisplayNftMedia(true);
    PreferencesController.setUseNftDetection(true);
    identify({ [NFT_AUTODETECTION]: ON, ...(!showsMedia && { [ENABLE_OPENSEA_API]: ON }) });
  };
}
