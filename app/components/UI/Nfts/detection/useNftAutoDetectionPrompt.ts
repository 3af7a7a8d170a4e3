import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setNftAutoDetectionModalOpen } from '~/actions/security';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectUseNftDetection } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';

/** Asks once whether the wallet may find NFTs by itself. */
export function useNftAutoDetectionPrompt(): void {
  const dispatch = useDispatch();
  const { navigate } = useNavigation<NavigationReference>();
  const isDue = useIsNftDetectionUnasked();
  useEffect(() => {
    if (!isDue) return;
    dispatch(setNftAutoDetectionModalOpen(true));
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.NFT_AUTO_DETECTION });
  }, [isDue, dispatch, navigate]);
}

export function useIsNftDetectionUnasked(): boolean {
  const isOn = useSelector(selectUseNftDetection);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const wasAsked = useSelector((state: RootState) => state.security.isNFTAutoDetectionModalViewed);
  return !isOn && mayAsk && !wasAsked;
}
