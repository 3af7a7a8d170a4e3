import { useSelector } from 'react-redux';
import { describeOrigin } from '~/screens/Confirmations';
import type { RootState } from '~/store/types';
import { isExternalAppOrigin } from '~/util/origins';

/**
 * How a site is shown. Its name is that of its channel; only the picture is what it says of itself. An app on another
 * device has no other name than its claim, which is marked as one wherever it stands.
 */
export function useSite(origin: string): { name: string; icon?: { uri: string } } {
  const known = useSelector((state: RootState) => {
    const all = state.engine.backgroundState.SubjectMetadataController?.subjectMetadata ?? {};
    return Object.hasOwn(all, origin) ? all[origin] : undefined;
  });
  const uri = known?.iconUrl;
  const claimed = isExternalAppOrigin(origin) ? known?.name : undefined;
  return { name: claimed || describeOrigin(origin), ...(uri?.startsWith('https://') && { icon: { uri } }) };
}
