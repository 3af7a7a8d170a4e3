import { useSelector } from 'react-redux';
import { describeOrigin } from '~/screens/Confirmations';
import type { RootState } from '~/store/types';
import { isExternalAppOrigin } from '~/util/origins';

/**
 * A site's name and icon. The name comes from its channel; only the icon is chosen by the site. An app on another
 * device has only the name that it gives itself, which is marked as unverified wherever it is shown.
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
