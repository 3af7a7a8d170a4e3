import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { useDispatch } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { setGeoRewardsMetadata, setGeoRewardsMetadataError, setGeoRewardsMetadataLoading } from '~/reducers/rewards';

/** Checks each time the screen gets the focus whether users may join in the phone's country. */
export function useGeoRewardsMetadata({ enabled = true }: { enabled?: boolean } = {}) {
  const dispatch = useDispatch();
  const isRunning = useRef(false);

  const fetchGeoRewardsMetadata = useCallback(async () => {
    if (isRunning.current) return;
    if (!enabled) {
      dispatch(setGeoRewardsMetadataError(false));
      dispatch(setGeoRewardsMetadataLoading(false));
      dispatch(setGeoRewardsMetadata(null));
      return;
    }
    isRunning.current = true;
    dispatch(setGeoRewardsMetadataLoading(true));
    dispatch(setGeoRewardsMetadataError(false));
    try {
      const metadata = await EngineHolder.controllerMessenger.call('RewardsController:getGeoRewardsMetadata');
      dispatch(setGeoRewardsMetadata(metadata));
    } catch {
      dispatch(setGeoRewardsMetadataError(true));
    } finally {
      isRunning.current = false;
      dispatch(setGeoRewardsMetadataLoading(false));
    }
  }, [dispatch, enabled]);

  useFocusEffect(useCallback(() => void fetchGeoRewardsMetadata(), [fetchGeoRewardsMetadata]));
  return { fetchGeoRewardsMetadata };
}
