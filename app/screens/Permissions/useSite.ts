import { useSelector } from 'react-redux';
import { describeOrigin } from '~/screens/Confirmations';
import type { RootState } from '~/store/types';

/** How a site is shown. Its name is that of its channel; only the picture is what it says of itself. */
export function useSite(origin: string): { name: string; icon?: { uri: string } } {
  const uri = useSelector((state: RootState) => {
    const known = state.engine.backgroundState.SubjectMetadataController?.subjectMetadata ?? {};
    return Object.hasOwn(known, origin) ? known[origin]?.iconUrl : undefined;
  });
  return { name: describeOrigin(origin), ...(uri?.startsWith('https://') && { icon: { uri } }) };
}
