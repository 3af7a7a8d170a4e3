import { useMemo, useRef } from 'react';
import { useComplianceGate } from '~/components/UI/Compliance';
import { createPerpsTrading, type PerpsTrading } from './perpsTrading';
import { type Gate, mayTradeHere, showRegionNotice } from './tradeSteps';

/** The trading operations, always the same ones. They go on when the screen is left. */
export function usePerpsTrading(): PerpsTrading {
  const gate = useLatestGate();
  return useMemo(() => createPerpsTrading(gate), [gate]);
}

/** Opens a form only for who may trade: nobody fills in what cannot be sent. */
export function usePerpsTradeEntry(): (source: string, open: () => void) => Promise<void> {
  const gate = useLatestGate();
  return useMemo(
    () => async (source, open) => {
      await gate(async () => ((await mayTradeHere()) ? open() : showRegionNotice(source)));
    },
    [gate],
  );
}

function useLatestGate(): Gate {
  const { gate } = useComplianceGate();
  const latest = useRef(gate);
  latest.current = gate;
  return useMemo<Gate>(() => (action) => latest.current(action), []);
}
