import type { VornPageContext } from '~/components/UI/VornProgramme';
import type { VornWorkflowsInUse } from './useVornWorkflows';

export type CommerceProps = VornPageContext & {
  workflows: VornWorkflowsInUse;
  /** Raw amounts that the wallet holds, by token address in lower case. */
  balances: Record<string, bigint> | undefined;
};
