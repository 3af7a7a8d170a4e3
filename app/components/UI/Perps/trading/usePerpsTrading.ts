import { useMemo, useRef } from 'react';
import { useComplianceGate } from '~/components/UI/Compliance';
import { createPerpsTrading, type PerpsTrading } from './perpsTrading';
import { type Gate, mayTradeHere, readTrader, showRegionNotice } from './tradeSteps';

/** The trading operations, always the same ones. They go on when the screen is left. */
export function usePerpsTrading(): PerpsTrading {
  const gate = useLatestGate();
  return useMemo(() => createPerpsTrading(gate), [gate]);
}

/**
 * Opens a form only for who may trade: nobody fills in what cannot be sent. Another account may have been chosen before
 * that is known: what was pressed meant nothing of theirs.
 */
export function usePerpsTradeEntry(): (source: string, open: () => void) => Promise<void> {
  const gate = useLatestGate();
  return useMemo(
    () => async (source, open) => {
      const trader = readTrader();
      await gate(async () => {
        if (!(await mayTradeHere())) return showRegionNotice(source);
        if (readTrader() === trader) return open();
      });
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
