import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setNftAutoDetectionModalOpen } from '~/actions/security';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectUseNftDetection } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';

/**
 * Asks once whether the wallet may find NFTs automatically. Returns true on the page that has asked, which then shows
 * no second offer.
 */
export function useNftAutoDetectionPrompt(): boolean {
  const dispatch = useDispatch();
  const { navigate } = useNavigation<NavigationReference>();
  const isDue = useIsNftDetectionUnasked();
  const [hasAsked, setHasAsked] = useState(isDue);
  useEffect(() => {
    if (!isDue) return;
    setHasAsked(true);
    dispatch(setNftAutoDetectionModalOpen(true));
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.NFT_AUTO_DETECTION });
  }, [isDue, dispatch, navigate]);
  return hasAsked;
}

export function useIsNftDetectionUnasked(): boolean {
  const isOn = useSelector(selectUseNftDetection);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const wasAsked = useSelector((state: RootState) => state.security.isNFTAutoDetectionModalViewed);
  return !isOn && mayAsk && !wasAsked;
}
