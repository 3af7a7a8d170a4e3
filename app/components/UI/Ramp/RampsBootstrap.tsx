import { useFiatOrders } from './hooks/useFiatOrders';
import { useRampsBootstrap } from './useRampsBootstrap';

/** Renders nothing. */
export function RampsBootstrap() {
  useRampsBootstrap();
  useFiatOrders();
  return null;
}
