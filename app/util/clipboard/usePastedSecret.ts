import { useRef } from 'react';
import { clipboard } from '~/platform/clipboard';
import { AppLogger } from '~/util/logger';

/** For a field that takes a secret: empties the clipboard after a pasted secret has been used. */
export function usePastedSecret() {
  const wasPasted = useRef(false);
  return {
    notePaste(): void {
      wasPasted.current = true;
    },
    emptyClipboard(): void {
      // Other apps can read the secret as long as it is on the clipboard.
      if (!wasPasted.current) return;
      wasPasted.current = false;
      clipboard.clear().catch((error) => AppLogger.error(error, 'The clipboard could not be emptied'));
    },
  };
}
