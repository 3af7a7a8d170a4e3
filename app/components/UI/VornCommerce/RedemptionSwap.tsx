import type { ReactNode } from 'react';
import { useVornBalances, type VornPageContext } from '~/components/UI/VornProgramme';
import { RedemptionPanel } from './RedemptionPanel';
import { useVornWorkflows } from './useVornWorkflows';

/** Redeems VORN in one step, on a page of its own. */
export function RedemptionSwap({ directionSwitch, ...context }: VornPageContext & { directionSwitch: ReactNode }) {
  const { config, wallet, isConnected } = context;
  const workflows = useVornWorkflows(context);
  const { data: balances } = useVornBalances(config, wallet, { enabled: isConnected });
  const props = { ...context, workflows, balances, directionSwitch };
  return <RedemptionPanel {...props} isSwapOnly />;
}
