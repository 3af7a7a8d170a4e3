import type { ReactNode } from 'react';
import type { VornPageContext } from '~/components/UI/VornProgramme';
import { LoadFailure } from './pieces';
import { RedemptionPanel } from './RedemptionPanel';
import { UntilLoaded } from './UntilLoaded';
import { useMovedBalances } from './useMovedBalances';
import { useVornWorkflows } from './useVornWorkflows';

/** Redeems VORN in one step, on its own page. */
export function RedemptionSwap({ directionSwitch, ...context }: VornPageContext & { directionSwitch: ReactNode }) {
  const workflows = useVornWorkflows(context);
  const balances = useMovedBalances(context, workflows);
  const props = { ...context, workflows, balances, directionSwitch };
  return (
    <>
      <LoadFailure {...props} />
      <UntilLoaded {...props}>
        <RedemptionPanel {...props} isSwapOnly />
      </UntilLoaded>
    </>
  );
}
