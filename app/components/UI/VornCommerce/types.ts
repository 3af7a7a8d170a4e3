import type { VornPageContext } from '~/components/UI/VornProgramme';
import type { VornWorkflowsInUse } from './useVornWorkflows';

export type CommerceProps = VornPageContext & {
  workflows: VornWorkflowsInUse;
  /** The wallet's raw balances, by lower-case token address. */
  balances: Record<string, bigint> | undefined;
};
