import { useSelector } from 'react-redux';
import { selectConfirmationMetricsById } from '~/selectors/confirmationMetrics';
import type { RootState } from '~/store/types';
import { isExternalAppOrigin, isExternalAppRequestSource } from '~/util/origins';
import { useConfirmationRequest } from './useConfirmationRequest';
import { useSignatureRequest } from './useSignatureRequest';

/** Whether the request comes from another app, whose name is unverified. */
export function useIsExternalAppRequest(): boolean {
  const { id, origin } = useConfirmationRequest();
  const ownSource = useSignatureRequest()?.messageParams.meta?.analytics?.request_source;
  const notedSource = useSelector(
    (state: RootState) => selectConfirmationMetricsById(state, id)?.properties.request_source,
  );
  return isExternalAppOrigin(origin) || isExternalAppRequestSource(ownSource ?? notedSource);
}
