/*
 * Reads the slippage limit from the perps controller's state in the store and writes it through
 * the controller. The source reported next to it tells a default from a chosen limit.
 */
import { PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useSelector } from 'react-redux';
import { getPerpsController } from '~/core/Perps';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import { type MaxSlippageSource, PERPS_SLIPPAGE_DEFAULT_BPS } from '../maths/slippage';

const { DEFAULT, USER_CONFIGURED } = PERPS_EVENT_VALUE.MAX_SLIPPAGE_SOURCE;

/**
 * Defined outside the hook, so its reference is stable between renders. Without a controller it
 * does nothing.
 */
const setMaxSlippage = (bps: number): void => getPerpsController()?.setMaxSlippage(bps);

/** The user's slippage limit for market orders. */
export function usePerpsMaxSlippage(): {
  maxSlippageBps: number;
  maxSlippageSource: MaxSlippageSource;
  setMaxSlippage: (bps: number) => void;
} {
  const chosen = useSelector(
    (state: Parameters<typeof selectPerpsControllerState>[0]) => selectPerpsControllerState(state)?.maxSlippageBps,
  );
  // A chosen limit of 0 is kept and counts as configured by the user.
  return {
    maxSlippageBps: chosen ?? PERPS_SLIPPAGE_DEFAULT_BPS,
    maxSlippageSource: chosen === undefined ? DEFAULT : USER_CONFIGURED,
    setMaxSlippage,
  };
}
