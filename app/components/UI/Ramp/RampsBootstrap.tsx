import { useFiatOrders } from './hooks/useFiatOrders';
import { useRampsBootstrap } from './useRampsBootstrap';

/** Draws nothing. */
export function RampsBootstrap() {
  useRampsBootstrap();
  useFiatOrders();
  return null;
}
