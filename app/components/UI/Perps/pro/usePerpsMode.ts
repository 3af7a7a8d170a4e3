import { PerpsMode } from '@nembra/perps-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { getPerpsController } from '~/core/Perps';
import { selectPerpsMode } from '~/selectors/perpsController';

const setMode = (mode: PerpsMode) => getPerpsController()?.setPerpsMode(mode);

/** The view mode of the market screens: simple or pro. */
export function usePerpsMode(): { mode: PerpsMode; setMode(mode: PerpsMode): void } {
  const mode = useSelector(selectPerpsMode);
  return useMemo(() => ({ mode, setMode }), [mode]);
}

export const useIsPerpsProModeActive = (): boolean => usePerpsMode().mode === PerpsMode.Pro;
