import { useRampsBootstrap } from './useRampsBootstrap';

/** Draws nothing. */
export function RampsBootstrap() {
  useRampsBootstrap();
  return null;
}
